import { after } from '@/core/calls/after';
import { onReturn } from '@/core/lifecycle/useAppVisible';
import { countLocks, onLock } from '@/navigation/lockGate';
import { startCounting } from '@/sync/blocks/chainClock';
import { SigningRefused } from '@/sync/transfers/createOpenTransfers';

const HOLDS_MS = 5 * 60 * 1000;

/** The user's yes to what stood on the screen. Once it is over they have to be asked anew. */
export interface Agreement {
  /** Milliseconds since the user pressed. */
  age(): number;
  holds(): boolean;
  /** Raises `SigningRefused` once it is over. Call it right before something is signed or goes out. */
  throwIfOver(): void;
  /** Hears the end, unless that has come already. Gives the end of listening. */
  onEnd(listener: () => void): () => void;
}

/** Call it when the user presses: a phone may be put away at any moment after, and stop the app in its tracks. */
export function agree(): Agreement {
  const age = startCounting();
  const locks = countLocks();
  const holds = () => age() <= HOLDS_MS && countLocks() === locks;
  return {
    age,
    holds,
    throwIfOver() {
      if (!holds()) throw new SigningRefused('outdated');
    },
    onEnd(listener) {
      const look = () => holds() || listener();
      // Timers may stand still while a phone sleeps.
      const stops = [onLock(look), onReturn(look), after(HOLDS_MS - age() + 1, look)];
      return () => {
        for (const stop of stops) stop();
      };
    },
  };
}

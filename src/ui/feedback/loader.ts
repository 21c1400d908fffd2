import { type After, after as byTimer } from '@/core/calls/after';
import { observable } from './observable';
import { once } from './once';

/** From then on the user can take a loader away that hangs. */
const dismissableAfter = 2500;

export interface LoaderHandle {
  /** Blocks the screen until the answered function has been called, here and by everyone else who asked. */
  show(): () => void;
}

export function createLoader(after: After = byTimer) {
  const phase = observable<'closed' | 'open' | 'dismissable'>('closed');
  let requests = 0;
  let callOff = () => {};

  const close = () => {
    callOff();
    phase.set('closed');
  };

  const loader: LoaderHandle = {
    show() {
      requests += 1;
      if (requests === 1) {
        phase.set('open');
        callOff = after(dismissableAfter, () => phase.set('dismissable'));
      }
      return once(() => {
        requests -= 1;
        if (requests === 0) close();
      });
    },
  };
  /** For the user's tap. Requests that still run don't bring it back. */
  const dismiss = () => {
    if (phase.get() === 'dismissable') close();
  };
  return { phase, loader, dismiss };
}

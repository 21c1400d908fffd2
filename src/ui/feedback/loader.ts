import { type After, after as byTimer } from '@/core/calls/after';
import { observable } from './observable';

/** From then on the user can take a loader away that hangs. */
const dismissableAfter = 2500;

export interface LoaderHandle {
  /** Blocks the screen until the answered function has been called, here and by everyone else who asked. */
  show(): () => void;
}

export function createLoader(after: After = byTimer) {
  const phase = observable<'closed' | 'open' | 'dismissable'>('closed');
  const requests = new Set<object>();
  let callOff = () => {};

  const close = () => {
    callOff();
    phase.set('closed');
  };

  const loader: LoaderHandle = {
    show() {
      const request = {};
      requests.add(request);
      if (requests.size === 1) {
        phase.set('open');
        callOff = after(dismissableAfter, () => phase.set('dismissable'));
      }
      return () => {
        if (requests.delete(request) && requests.size === 0) close();
      };
    },
  };
  /** For the user's tap. Nobody who has asked until then brings it back, but whoever asks next has one. */
  const dismiss = () => {
    if (phase.get() !== 'dismissable') return;
    requests.clear();
    close();
  };
  return { phase, loader, dismiss };
}

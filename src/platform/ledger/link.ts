import type { LedgerLink, Stop } from '../ledgerLink.types';

interface Line {
  productName: string;
  send(command: Uint8Array): Promise<Uint8Array>;
  watchDrop(onDrop: () => void): Stop;
  /** Called once, at the drop or the closing. */
  release(): void;
}

/** Why a command has no answer, whatever the library calls it. */
export class LostLinkError extends Error {
  override name = 'LostLinkError';

  constructor(cause?: unknown) {
    super('The device is disconnected', { cause });
  }
}

/** A link that is over once it is dropped or closed, whatever its library still delivers. */
export function linkOver({ productName, send, watchDrop, release }: Line): LedgerLink {
  const listeners = new Set<() => void>();
  let isOver = false;
  let failWaiting: ((error: Error) => void) | undefined;
  let stopWatching: Stop | undefined;

  function close(): void {
    if (isOver) return;
    isOver = true;
    stopWatching?.();
    failWaiting?.(new LostLinkError());
    release();
  }

  stopWatching = watchDrop(() => {
    if (isOver) return;
    close();
    for (const listener of listeners) listener();
  });

  return {
    productName,
    exchange: (command) =>
      new Promise((resolve, reject) => {
        if (isOver) throw new LostLinkError();
        failWaiting = reject;
        send(command).then(resolve, (cause) => reject(new LostLinkError(cause)));
      }),
    onDrop(listener) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    close,
  };
}

/** Subscribes once the library is there. The end may come before that. */
export function subscribeLater<Library>(
  loading: Promise<Library>,
  subscribe: (library: Library, isOn: () => boolean) => { unsubscribe(): void },
  onError: (error: unknown) => void,
): Stop {
  let subscription: { unsubscribe(): void } | undefined;
  let isOn = true;
  loading
    .then((library) => {
      if (!isOn) return;
      subscription = subscribe(library, () => isOn);
      // Its first report may have ended it.
      if (!isOn) subscription.unsubscribe();
    })
    .catch((error) => isOn && onError(error));
  return () => {
    if (!isOn) return;
    isOn = false;
    subscription?.unsubscribe();
  };
}

interface Engine {
  HermesInternal?: {
    enablePromiseRejectionTracker?(options: {
      allRejections: boolean;
      onUnhandled: (id: number, reason: unknown) => void;
    }): void;
  };
}

/** Hears of every promise whose failure nobody took. There is one listener, for the life of the process. */
export function onUnhandledRejection(listener: (reason: unknown) => void): void {
  const { HermesInternal } = globalThis as Engine;
  HermesInternal?.enablePromiseRejectionTracker?.({
    allRejections: true,
    onUnhandled: (_id, reason) => listener(reason),
  });
}

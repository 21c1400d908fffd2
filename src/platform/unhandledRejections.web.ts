/**
 * Each call adds a listener to the window, and none is removed.
 */
export const onUnhandledRejection = (listener: (reason: unknown) => void): void =>
  window.addEventListener('unhandledrejection', ({ reason }) => listener(reason));

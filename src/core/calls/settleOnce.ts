import { errorText, warn } from '../log';

/** Guards a callback that crosses screens: only the first call gets through, and what it raises stops nobody. */
export function settleOnce<Args extends unknown[]>(
  callback: ((...args: Args) => unknown) | null | undefined,
): (...args: Args) => void {
  let isSettled = false;
  const logFailure = (error: unknown) => warn(`Failed to execute callback: ${errorText(error)}`);
  return (...args) => {
    if (isSettled) return;
    isSettled = true;
    try {
      Promise.resolve(callback?.(...args)).catch(logFailure);
    } catch (error) {
      logFailure(error);
    }
  };
}

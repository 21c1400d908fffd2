/** A browser's timers go on in a tab out of sight. */
export function runInBackgroundAfter(ms: number, run: () => void): void {
  setTimeout(run, ms);
}

/** Runs something once, so many milliseconds from now; the answer calls it off. Tests bring their own. */
export type After = (ms: number, run: () => void) => () => void;

export const after: After = (ms, run) => {
  const timer = setTimeout(run, ms);
  return () => clearTimeout(timer);
};

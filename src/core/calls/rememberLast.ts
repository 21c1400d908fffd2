const isSame = (args: readonly unknown[], others: readonly unknown[]) =>
  args.every((arg, index) => Object.is(arg, others[index]));

/** Computes anew only when an argument differs from those of the last call, so that all callers get the same object. */
export function rememberLast<Args extends unknown[], Result>(compute: (...args: Args) => Result) {
  let last: { args: Args; result: Result } | undefined;
  return (...args: Args): Result => {
    // Either may have left out an argument at the end.
    if (!last || !isSame(last.args, args) || !isSame(args, last.args)) last = { args, result: compute(...args) };
    return last.result;
  };
}

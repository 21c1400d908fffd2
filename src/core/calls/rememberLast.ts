/** Computes anew only when an argument differs from those of the last call, so that all callers get the same object. */
export function rememberLast<Args extends unknown[], Result>(compute: (...args: Args) => Result) {
  let last: { args: Args; result: Result } | undefined;
  return (...args: Args): Result => {
    const isSame = last?.args.every((arg, index) => Object.is(arg, args[index]));
    if (!last || !isSame) last = { args, result: compute(...args) };
    return last.result;
  };
}

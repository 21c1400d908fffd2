type Json = null | boolean | number | string | Json[] | { [key: string]: Json };

/** Nodes refuse by some of them, can't serve by others, and nobody knows the last. */
const CODES = [-32002, -32003, -32005, -32007, -32016, -32429, -32600, -32601, -32602, -32603, -32700, 0, 429, 7];
const ERRS = [
  'BlockhashNotFound',
  'AlreadyProcessed',
  'AccountNotFound',
  { InstructionError: [0, { Custom: 1 }] },
  null,
];

/**
 * What a JSON-RPC server may say in the place of the truth. `earlier` are its answers of the same method. Each of them is given
 * again once: the same wrong answer twice in a row is one that no second question finds out.
 */
export function lieFor(truth: { result?: Json }, earlier: string[], random: () => number): string {
  const upTo = (most: number) => 1 + Math.floor(random() * most);
  const oneOf = <Item>(items: readonly Item[]) => items[upTo(items.length) - 1]!;

  /** With one field gone, one number changed, or one list emptied, repeated or reversed. */
  function damaged(value: Json | undefined): Json | undefined {
    if (typeof value === 'number') return value + oneOf([1, -1]) * oneOf([1, upTo(10 ** upTo(9))]);
    if (typeof value === 'boolean') return !value;
    if (typeof value !== 'object' || value === null) return undefined;
    if (Array.isArray(value)) {
      const changed = value.map((item) => damaged(item) ?? null);
      return oneOf([[], [...value, ...value], value.toReversed(), changed]);
    }
    const key = oneOf(Object.keys(value)) ?? '';
    const { [key]: field, ...others } = value;
    const other = random() < 0.3 ? undefined : damaged(field);
    return other === undefined ? others : { ...others, [key]: other };
  }

  const error = { code: oneOf(CODES), message: 'No', data: { err: oneOf(ERRS), logs: [] } };
  const replay = () => earlier.splice(upTo(earlier.length) - 1, 1)[0]!;
  const damage = () => JSON.stringify({ ...truth, result: damaged(truth.result) });
  return oneOf([
    replay,
    replay,
    damage,
    damage,
    damage,
    () => JSON.stringify({ ...truth, result: oneOf([null, {}, [], '']) }),
    () => oneOf(['null', '{}', '[]', '""', '']),
    () => JSON.stringify(truth).slice(0, -upTo(20)),
    () => JSON.stringify({ error }),
  ])();
}

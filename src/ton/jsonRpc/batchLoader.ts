/**
 * Merges loads: keys asked for in one turn of the event loop are loaded together, each once, and fail together.
 * Results are remembered for good, failures not at all.
 */
export function batchLoader<Key, Value>(
  encodeKey: (key: Key) => string,
  load: (key: Key) => Promise<Value>,
): (key: Key) => Promise<Value> {
  const remembered = new Map<string, Promise<Value>>();
  let batch: { keys: Map<string, Key>; values: Promise<Map<string, Value>> } | null = null;

  const openBatch = () => {
    const keys = new Map<string, Key>();
    const turnEnd = new Promise<void>((resolve) => setTimeout(resolve, 0));
    const values = turnEnd.then(async () => {
      batch = null;
      return new Map(await Promise.all([...keys].map(async ([id, key]) => [id, await load(key)] as const)));
    });
    return { keys, values };
  };

  return (key) => {
    const id = encodeKey(key);
    const known = remembered.get(id);
    if (known) {
      return known;
    }
    batch ??= openBatch();
    batch.keys.set(id, key);
    const value = batch.values.then((values) => values.get(id)!);
    remembered.set(id, value);
    value.catch(() => remembered.delete(id));
    return value;
  };
}

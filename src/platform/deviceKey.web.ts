/*
 * Keeps 32 random bytes in IndexedDB, sealed, and in memory once they are read. `getDeviceKey` is
 * synchronous and the store isn't, so a load must have succeeded before it can answer.
 */
import { unwrap, type Wrapped, wrap } from './browserDevice/wrap';
import { openTable } from './indexedTable';

const NAME = 'key';

const items = openTable<Wrapped>('deviceKey', 'items');
let key: Uint8Array | undefined;
let loading: Promise<void> | undefined;

export function loadDeviceKey(): Promise<void> | undefined {
  if (key) return undefined;
  // Callers during a load share its promise, so two never make rival keys. A failure clears it for
  // another try.
  loading ??= readOrMake().then(
    (bytes) => {
      key = bytes;
    },
    () => {
      loading = undefined;
    },
  );
  return loading;
}

export function getDeviceKey(): Uint8Array {
  if (key) return key;
  // For the next one who asks.
  void loadDeviceKey();
  throw new Error('The device key is not at hand');
}

async function readOrMake(): Promise<Uint8Array> {
  // A read that fails rejects here, before a new key could overwrite the old one.
  const stored = await items.get(NAME);
  // A record that was read and doesn't open never will.
  const kept = stored && (await unwrap(stored).catch(() => undefined));
  if (kept) return kept;
  const bytes = crypto.getRandomValues(new Uint8Array(32));
  await items.set(NAME, await wrap(bytes));
  return bytes;
}

import { unwrap, type Wrapped, wrap } from './browserDevice/wrap';
import { openTable } from './indexedTable';

const NAME = 'key';
/** The app starts without the key rather than not at all. */
const PATIENCE_MS = 3000;

const items = openTable<Wrapped>('deviceKey', 'items');
let key: Uint8Array | undefined;
let loading: Promise<void> | undefined;

export function loadDeviceKey(): Promise<void> | undefined {
  if (key) return undefined;
  loading ??= readOrMake().then(
    (bytes) => {
      key = bytes;
    },
    () => {
      loading = undefined;
    },
  );
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, PATIENCE_MS);
    void loading?.then(resolve).then(() => clearTimeout(timer));
  });
}

export function getDeviceKey(): Uint8Array {
  if (key) return key;
  // For the next one who asks.
  void loadDeviceKey();
  throw new Error('The device key is not at hand');
}

async function readOrMake(): Promise<Uint8Array> {
  const stored = await items.get(NAME);
  if (stored) return unwrap(stored);
  const bytes = crypto.getRandomValues(new Uint8Array(32));
  await items.set(NAME, await wrap(bytes));
  return bytes;
}

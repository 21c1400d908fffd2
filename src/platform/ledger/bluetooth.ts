import type { AdapterState, LedgerPort } from '../ledgerLink.types';
import { linkOver, subscribeLater } from './link';

/** Without a limit iOS waits for ever for a device that is out of reach. Pairing doesn't count. */
const CONNECT_MS = 10_000;

const library = async () => (await import('@ledgerhq/react-native-hw-transport-ble')).default;

export function createBluetooth(): Pick<LedgerPort, 'watchAdapter' | 'search' | 'openBle'> {
  // The library's watch of the adapter can't be ended, so all who listen share one.
  const watchers = new Set<(state: AdapterState) => void>();
  let isWatching = false;
  let adapter: AdapterState | undefined;

  // It has one transport for each connected device, which all links to that device share.
  const users = new Map<string, number>();
  const disconnecting = new Map<string, Promise<void>>();

  /** Not the transport's `close`: for five seconds that leaves it to be opened again, busy with its last command. */
  function release(id: string): void {
    const left = users.get(id)! - 1;
    users.set(id, left);
    if (left > 0) return;
    const done = library().then((Transport) => Transport.disconnectDevice(id));
    disconnecting.set(
      id,
      done.catch(() => {}),
    );
  }

  return {
    watchAdapter: (listener) =>
      subscribeLater(
        library(),
        (Transport, isOn) => {
          const watcher = (state: AdapterState) => isOn() && listener(state);
          watchers.add(watcher);
          if (!isWatching) {
            const next = (state: AdapterState) => {
              adapter = state;
              for (const each of watchers) each(state);
            };
            Transport.observeState({ next, error() {}, complete() {} });
            isWatching = true;
          } else if (adapter) watcher(adapter);
          return { unsubscribe: () => watchers.delete(watcher) };
        },
        () => listener({ type: 'Unsupported', available: false }),
      ),

    search: ({ onDevice, onComplete, onError }) =>
      subscribeLater(
        library(),
        (Transport, isOn) =>
          Transport.listen({
            next({ type, descriptor, deviceModel }) {
              if (!isOn() || type !== 'add') return;
              const name = descriptor.name ?? descriptor.localName ?? deviceModel?.productName ?? 'Ledger';
              onDevice({ id: descriptor.id, name });
            },
            error: (error) => isOn() && onError(error),
            complete: () => isOn() && onComplete(),
          }),
        onError,
      ),

    async openBle(id) {
      // It counts from now: an older link that closes meanwhile must not cut this one.
      users.set(id, (users.get(id) ?? 0) + 1);
      try {
        await disconnecting.get(id);
        const transport = await (await library()).open(id, CONNECT_MS);
        return linkOver({
          productName: transport.deviceModel?.productName ?? '',
          // biome-ignore lint/style/noRestrictedGlobals: the library takes nothing else, and `installCrypto` provides it.
          send: async (command) => Uint8Array.from(await transport.exchange(Buffer.from(command))),
          watchDrop(onDrop) {
            transport.on('disconnect', onDrop);
            return () => transport.off('disconnect', onDrop);
          },
          release: () => release(id),
        });
      } catch (error) {
        release(id);
        throw error;
      }
    },
  };
}

import type { DiscoveredDevice } from '@ledgerhq/device-management-kit';
import { concatBytes } from '@/ton/bytes';
import type { LedgerLink, LedgerPort } from '../ledgerLink.types';
import { linkOver, subscribeLater } from './link';

async function load() {
  const { DeviceManagementKitBuilder, DeviceStatus } = await import('@ledgerhq/device-management-kit');
  const { RNHidTransportFactory } = await import('@ledgerhq/device-transport-kit-react-native-hid');
  const { shareReplay } = await import('rxjs');
  const kit = new DeviceManagementKitBuilder().addTransport(RNHidTransportFactory).build();
  // The kit tells only changes to whoever joins a search that runs.
  const plugged = kit.listenToAvailableDevices({}).pipe(shareReplay({ bufferSize: 1, refCount: true }));
  return { kit, plugged, DeviceStatus };
}

/** Android only. Of the kit it uses discovery, a session's state and `sendApdu`: nothing that calls its servers. */
export function createUsb(): Pick<LedgerPort, 'openUsb' | 'watchUsb'> {
  let loading: ReturnType<typeof load> | undefined;
  const library = () => (loading ??= load());

  // A device that is opened twice has one connection, which either closing would end. So they take turns.
  let last: Promise<unknown> = Promise.resolve();
  function inTurn<Result>(step: () => Promise<Result>): Promise<Result> {
    const result = last.then(step);
    last = result.catch(() => {});
    return result;
  }

  async function connect(device: DiscoveredDevice, signal: AbortSignal): Promise<LedgerLink> {
    const { kit, DeviceStatus } = await library();
    signal.throwIfAborted();
    // The refresher would put commands of its own between ours.
    const sessionId = await kit.connect({ device, sessionRefresherOptions: { isRefresherDisabled: true } });
    const disconnect = () => kit.disconnect({ sessionId });
    if (signal.aborted) await disconnect();
    signal.throwIfAborted();

    return linkOver({
      productName: device.deviceModel.name,
      async send(apdu) {
        const { data, statusCode } = await kit.sendApdu({ sessionId, apdu });
        return concatBytes(data, statusCode);
      },
      watchDrop(onDrop) {
        const subscription = kit
          .getDeviceSessionState({ sessionId })
          .subscribe(({ deviceStatus }) => deviceStatus === DeviceStatus.NOT_CONNECTED && onDrop());
        return () => subscription.unsubscribe();
      },
      release: () => void inTurn(disconnect),
    });
  }

  return {
    async openUsb(signal) {
      const { plugged } = await library();
      signal.throwIfAborted();
      const { promise: first, resolve, reject } = Promise.withResolvers<DiscoveredDevice>();
      const giveUp = () => reject(signal.reason);
      signal.addEventListener('abort', giveUp);
      // It runs until the device is open: the kit opens only what its search has found.
      const search = plugged.subscribe({ next: ([device]) => device && resolve(device), error: reject });
      try {
        const device = await first;
        return await inTurn(() => connect(device, signal));
      } catch (error) {
        return raiseAsError(error);
      } finally {
        signal.removeEventListener('abort', giveUp);
        search.unsubscribe();
      }
    },

    watchUsb: (listener) =>
      subscribeLater(
        library(),
        ({ plugged }, isOn) => {
          let before: string[] = [];
          const next = (devices: DiscoveredDevice[]) => {
            const now = devices.map(({ id }) => id);
            for (const id of before) if (isOn() && !now.includes(id)) listener('remove');
            for (const id of now) if (isOn() && !before.includes(id)) listener('add');
            before = now;
          };
          // A link tells its own drop as well.
          return plugged.subscribe({ next, error() {} });
        },
        () => {},
      ),
  };
}

/** The kit's failures are plain records with a tag. */
function raiseAsError(failure: unknown): never {
  if (failure instanceof Error) throw failure;
  throw new Error((failure as { _tag?: string } | undefined)?._tag ?? 'USB failed', { cause: failure });
}

/*
 * Gives the browser a ledger port whose devices are reached through WebSockets of a local service.
 * Each watch or search holds a socket of its own, which delivers sightings as JSON and is filtered
 * by the member it cares about. Opening a device starts another socket, which then carries
 * commands and answers as binary frames and everything else as text.
 */
import { type LedgerScreen, showLedgerScreen } from './browserDevice/ledgerScreen';
import { LostLinkError } from './ledger/link';
import type { BleDescriptor, CreateLedgerPort, LedgerLink, Stop } from './ledgerLink.types';

/** One member is there. */
interface Sighting {
  adapter?: string;
  device?: BleDescriptor;
  scanError?: string;
  usb?: 'add' | 'remove';
  /** Of the device that `usb` is about. */
  id?: string;
}

/** The browser's Bluetooth and USB both lead to the test devices of the local network. */
export const createLedgerPort: CreateLedgerPort = (serviceUrl) => {
  // Only the leading "http" is replaced, so "https" becomes "wss".
  const socketTo = (path: string) => new WebSocket(`${serviceUrl.replace(/^http/, 'ws')}/hardware/${path}`);
  const open = (id: string, by: 'ble' | 'usb') => openLink(socketTo(`link/${encodeURIComponent(id)}?by=${by}`));

  function watch(onSighting: (sighting: Sighting) => void, onLost?: () => void): Stop {
    const socket = socketTo('search');
    socket.onmessage = ({ data }) => onSighting(JSON.parse(data));
    socket.onclose = () => onLost?.();
    // The handlers go first, so that stopping neither reports a loss nor lets a late message
    // through.
    return () => {
      socket.onmessage = socket.onclose = null;
      // A browser complains of a socket that is closed before it has opened.
      if (socket.readyState === WebSocket.CONNECTING) socket.onopen = () => socket.close();
      else socket.close();
    };
  }

  const firstPluggedIn = (signal: AbortSignal) =>
    new Promise<string>((resolve, reject) => {
      signal.throwIfAborted();
      const fail = () => {
        stop();
        reject(new Error('No device is plugged in'));
      };
      // Socket events come only after this call has returned, so `stop` is set before either
      // callback uses it.
      const stop = watch(({ usb, id }) => {
        if (usb !== 'add' || !id) return;
        stop();
        resolve(id);
      }, fail);
      signal.addEventListener('abort', fail);
    });

  return {
    watchAdapter: (listener) =>
      watch(
        ({ adapter }) => adapter && listener({ type: adapter, available: adapter === 'PoweredOn' }),
        () => listener({ type: 'PoweredOff', available: false }),
      ),
    search: (listener) => {
      // Stops before it reports, so the closing socket can't raise a second error.
      const fail = (type: string) => {
        stop();
        listener.onError(Object.assign(new Error(type), { name: 'HwTransportError', type }));
      };
      const stop = watch(
        ({ device, scanError }) => (scanError ? fail(scanError) : device && listener.onDevice(device)),
        () => fail('Unknown'),
      );
      return stop;
    },
    openBle: (id) => open(id, 'ble'),
    openUsb: async (signal) => open(await firstPluggedIn(signal), 'usb'),
    watchUsb: (listener) => watch(({ usb }) => usb && listener(usb)),
  };
};

/** The link is open once the device has told its product name. */
function openLink(socket: WebSocket): Promise<LedgerLink> {
  const dropListeners = new Set<() => void>();
  const waiting: { resolve(answer: Uint8Array): void; reject(error: Error): void }[] = [];
  let hideScreen = () => {};

  // Clearing `onclose` first keeps a deliberate close from reaching the drop listeners. Commands
  // still unanswered fail here, and `splice` empties the list, so a second call finds none to
  // reject.
  const close = () => {
    socket.onmessage = socket.onclose = null;
    socket.close();
    hideScreen();
    for (const { reject } of waiting.splice(0)) reject(new LostLinkError());
  };
  const exchange = (command: Uint8Array) =>
    new Promise<Uint8Array>((resolve, reject) => {
      // Thrown inside the promise's executor, this rejects the promise and doesn't reach the
      // caller synchronously.
      if (socket.readyState !== WebSocket.OPEN) throw new LostLinkError();
      waiting.push({ resolve, reject });
      socket.send(Uint8Array.from(command));
    });
  const onDrop = (listener: () => void) => {
    dropListeners.add(listener);
    return () => void dropListeners.delete(listener);
  };

  return new Promise((resolve, reject) => {
    // The default, a Blob, would give `new Uint8Array(data)` no bytes.
    socket.binaryType = 'arraybuffer';
    // Before the product name has come, this fails the opening. Afterwards the rejection has no
    // effect, and the drop listeners hear of the loss once the waiting commands have failed.
    socket.onclose = () => {
      close();
      reject(new Error('The device is out of reach'));
      for (const listener of dropListeners) listener();
    };
    socket.onmessage = ({ data }) => {
      hideScreen();
      // Answers carry no id, so each binary frame settles the oldest waiting command.
      if (typeof data !== 'string') return waiting.shift()?.resolve(new Uint8Array(data));
      const frame: { productName: string } | { screen: LedgerScreen } = JSON.parse(data);
      if ('productName' in frame) return resolve({ productName: frame.productName, exchange, onDrop, close });
      hideScreen = showLedgerScreen(frame.screen, (approve) => {
        hideScreen();
        socket.send(approve ? 'approve' : 'reject');
      });
    };
  });
}

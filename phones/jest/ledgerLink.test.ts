/*
 * Drives the port to Ledger devices through searching, opening, exchanging bytes, dropping and
 * closing, on fake timers so that delays of seconds or a minute pass at once. Over Bluetooth the
 * fake library keeps one transport for each device and cuts it late, which is where an old link
 * could harm a new one. Over USB the device list and the loss of a device are sent as native
 * events. Each test gets a port of its own, while the fakes are shared and partly emptied between
 * tests.
 */
import { EventEmitter } from 'node:events';
import { afterEach, beforeEach, describe, expect, jest, test } from '@jest/globals';
import { createLedgerPort } from '@/platform/ledgerLink';
import type { AdapterState, LedgerPort } from '@/platform/ledgerLink.types';
import { addNativeModule } from './addNativeModule';

// Bluetooth over a fake of its library, with that one's habits. USB over the real kit, whose native side is faked.
const mockLoaded: string[] = [];
const mockBle = {
  watchers: [] as { next(state: AdapterState): void }[],
  connected: new Map<string, ReturnType<typeof newTransport>>(),
  observeState(watcher: { next(state: AdapterState): void }) {
    mockBle.watchers.push(watcher);
    // A new watcher hears that the adapter is on at once, whatever was told to earlier watchers.
    watcher.next({ type: 'PoweredOn', available: true });
    return { unsubscribe() {} };
  },
  listen: jest.fn((_observer: { next(event: object): void; error(error: Error): void }) => ({
    unsubscribe: jest.fn(),
  })),
  async open(id: string) {
    // A second open of the same device gets the transport that is still connected, so an old and a
    // new link can share one.
    const transport = mockBle.connected.get(id) ?? newTransport(id);
    mockBle.connected.set(id, transport);
    return transport;
  },
  async disconnectDevice(id: string) {
    await new Promise((done) => setTimeout(done, 100));
    // The transport is looked up after the wait, so a disconnect that was asked for earlier cuts
    // whatever is connected by then.
    const transport = mockBle.connected.get(id);
    mockBle.connected.delete(id);
    transport?.emit('disconnect');
  },
};
jest.mock('@ledgerhq/react-native-hw-transport-ble', () => {
  // The factory runs when the library is first required, so this list tells whether the port has
  // loaded it yet.
  mockLoaded.push('bluetooth');
  return { __esModule: true, default: mockBle };
});

/** Answers each command with itself and a status word, but leaves an empty one waiting. */
function newTransport(id: string) {
  return Object.assign(new EventEmitter(), {
    deviceModel: { productName: 'Ledger Nano X' },
    // The command e000ff80 is answered with e000ff806985. With an empty command the length is 0,
    // answer isn't called and the promise stays open.
    exchange: (command: Buffer) =>
      new Promise((answer) => command.length && answer(Buffer.from(`${command.toString('hex')}6985`, 'hex'))),
    // Resolves at once, but the disconnect begins 5 seconds later. A link opened in between would
    // be cut by it.
    close: async () => void setTimeout(() => mockBle.disconnectDevice(id), 5000),
  });
}

/**
 * With no argument it moves no time, but lets pending promises and timers that are already due
 * run.
 */
const pass = (ms = 0) => jest.advanceTimersByTimeAsync(ms);

const command = Uint8Array.of(0xe0, 0x00, 0xff, 0x80);
const answer = Uint8Array.of(...command, 0x69, 0x85);
let port: LedgerPort;

beforeEach(() => {
  jest.useFakeTimers();
  mockBle.watchers = [];
  mockBle.connected.clear();
  // A new port forgets the last test's links and watches.
  port = createLedgerPort('');
});
afterEach(() => void jest.useRealTimers());

describe('Bluetooth', () => {
  test('loads its library at the first search, which ends when it is told to', async () => {
    expect(mockLoaded).toEqual([]);
    const search = { onDevice: jest.fn(), onComplete: jest.fn(), onError: jest.fn() };
    // This search is ended before it could begin, so it must not reach the library at all.
    port.search(search)();
    const stop = port.search(search);
    await pass();
    // The empty rest, checked below, shows that listen was called once, for the second search
    // alone.
    const [[observer], ...others] = mockBle.listen.mock.calls as [Parameters<typeof mockBle.listen>];
    const report = () => observer.next({ type: 'add', descriptor: { id: 'A', name: null, localName: 'Nano X 5A1C' } });
    report();
    stop();
    // A device reported after the stop must be dropped, even though the library still calls.
    report();
    // The device has no name, so its localName is given instead.
    expect([others, search.onDevice.mock.calls]).toEqual([[], [[{ id: 'A', name: 'Nano X 5A1C' }]]]);
    expect(mockBle.listen.mock.results[0]!.value).toHaveProperty('unsubscribe.mock.calls.length', 1);
  });

  test('a watch of the adapter ends, and the next begins with the present state', async () => {
    const heard: string[] = [];
    const stop = port.watchAdapter(({ type }) => heard.push(`first ${type}`));
    await pass();
    stop();
    // Nobody watches at this moment, yet the port has to take note that the adapter went off.
    for (const watcher of mockBle.watchers) watcher.next({ type: 'PoweredOff', available: false });
    port.watchAdapter(({ type }) => heard.push(`second ${type}`));
    await pass();
    // The fake would greet a new subscriber with PoweredOn. The second watch hears PoweredOff, so
    // the port has told it the state it remembered, over the one subscription that it has.
    expect([heard, mockBle.watchers.length]).toEqual([['first PoweredOn', 'second PoweredOff'], 1]);
  });

  test('bytes pass unchanged, and a drop fails the command that waits', async () => {
    const link = await port.openBle('A');
    expect([link.productName, await link.exchange(command)]).toStrictEqual(['Ledger Nano X', answer]);
    const onDrop = jest.fn();
    link.onDrop(onDrop);
    // The empty command gets no answer, so it is still waiting when the device goes. Turning the
    // error into text lets name and message be compared together.
    const waiting = link.exchange(new Uint8Array()).catch(String);
    void mockBle.disconnectDevice('A');
    await pass(1000);
    expect([await waiting, onDrop.mock.calls.length]).toEqual(['LostLinkError: The device is disconnected', 1]);
  });

  test.each(['before', 'while', 'after'])(
    'an old link that is closed %s a new one opens does not cut it',
    async (when) => {
      // The three cases put the first close before the new open, during it, or after it. In each
      // the new link must go on working.
      const old = await port.openBle('A');
      const onDrop = jest.fn();
      old.onDrop(onDrop);
      if (when === 'before') old.close();
      const opening = port.openBle('A');
      if (when === 'while') old.close();
      await pass(1000);
      const link = await opening;
      link.onDrop(onDrop);
      // In two of the cases this is a second close of the same link, which must do nothing to the
      // new one.
      old.close();
      // A minute is far more than the 5 seconds after which a late disconnect would strike.
      await pass(60_000);
      expect(await link.exchange(command)).toEqual(answer);
      // Both links may stand on one transport, so the closed one must refuse by itself.
      await expect(old.exchange(command)).rejects.toThrow();

      link.close();
      await pass(1000);
      // The device is gone within a second, sooner than the transport's own close would do it.
      // Neither link reports a drop, since both were closed on purpose.
      expect([mockBle.connected.size, onDrop.mock.calls]).toEqual([0, []]);
    },
  );
});

if (process.env.EXPO_OS === 'android') {
  describe('USB', () => {
    const ledgerDevice = { name: 'Nano X', usbProductIdMask: '0x40' };
    const emit = (event: string, value: unknown) => require('react-native').DeviceEventEmitter.emit(event, value);
    const plug = () => emit('DiscoveredDevices', [{ uid: '1', name: 'Nano X', ledgerDevice }]);
    const native = {
      connectDevice: jest.fn(async () => ({ success: true, sessionId: 'S', ledgerDevice })),
      disconnectDevice: jest.fn(async () => {}),
      startScan: jest.fn(async () => {}),
      stopScan: jest.fn(async () => {}),
      sendApdu: jest.fn(async (_session: string, apdu: string) => ({
        success: true,
        apdu: Buffer.concat([Buffer.from(apdu, 'base64'), Buffer.of(0x69, 0x85)]).toString('base64'),
      })),
    };
    // The native module is put in before each test, so the kit finds it when the port first needs
    // it.
    beforeEach(() => void addNativeModule('LDMKTransportHIDModule', native));
    afterEach(() => void jest.clearAllMocks());

    test('waits for a device, passes bytes unchanged, adds none of its own, and tells of the loss', async () => {
      const opening = port.openUsb(new AbortController().signal);
      // The wait has begun but no device is there yet, so the list with the device comes only
      // after this.
      await pass();
      plug();
      await pass(1000);
      const link = await opening;
      const events: string[] = [];
      link.onDrop(() => events.push('drop'));
      const stop = port.watchUsb((event) => events.push(event));
      // Forgets what was sent while opening, so the count below is of this command alone.
      native.sendApdu.mockClear();
      const answering = link.exchange(command);
      // A minute without traffic shows that no command is sent just to keep the device awake.
      await pass(60_000);
      expect([link.productName, await answering]).toEqual(['Ledger Nano X', answer]);
      expect(native.sendApdu).toHaveBeenCalledTimes(1);

      // The three events lead to one word each: a list with the device to add, an empty list to
      // remove, and the end of session S to drop.
      plug();
      emit('DiscoveredDevices', []);
      emit('DeviceDisconnected', { id: 'S' });
      await pass();
      stop();
      expect(events).toEqual(['add', 'remove', 'drop']);
      // Each scan that was started must have been stopped, those of opening and of watching alike.
      expect(native.stopScan).toHaveBeenCalledTimes(native.startScan.mock.calls.length);
    });

    test.each([false, true])('a wait that is ended leaves nothing open (a device came: %s)', async (hasCome) => {
      // The answer to connectDevice is held back, so that the wait can be ended while the
      // connection is still being made.
      const permission = Promise.withResolvers<Awaited<ReturnType<typeof native.connectDevice>>>();
      if (hasCome) native.connectDevice.mockReturnValueOnce(permission.promise);
      const waiting = new AbortController();
      const opening = port.openUsb(waiting.signal).catch(() => 'failed');
      await pass();
      if (hasCome) plug();
      await pass();
      waiting.abort();
      // The connection succeeds after the wait was ended. Nobody will take that session, so the
      // port must close it itself.
      permission.resolve({ success: true, sessionId: 'S', ledgerDevice });
      await pass(1000);
      expect(await opening).toBe('failed');
      // With a device there is one session to close, without one there is none. The scan must stop
      // in both cases.
      expect(native.disconnectDevice).toHaveBeenCalledTimes(hasCome ? 1 : 0);
      expect(native.stopScan).toHaveBeenCalledTimes(1);
    });
  });
}

/*
 * Tests the search reducer on its own, and then `createConnection` as a whole against a made-up
 * port and fake timers. `setUp` puts the connection on listener sets that a test can call and
 * count, and on openings that stay pending until the test resolves or rejects them. Timers move
 * only through `pass`, so a connection test raises an event, passes some time and then reads
 * `now()`.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { realClock } from '@/core/calls/backoff';
import type { AdapterState, DeviceSearch, LedgerLink, LedgerPort } from '@/platform/ledgerLink.types';
import { type BleSearchAction, type BleSearchState, bleSearchStateReducer } from './bleSearch';
import { createConnection, disconnected } from './createConnection';

const nano = { id: 'nano', name: 'Nano' };
const flex = { id: 'flex', name: 'Flex' };
const ongoing = (...devices: (typeof nano)[]) => ({ type: 'ongoing', devices }) as const;
const found = (...devices: (typeof nano)[]) => ({ type: 'completed', success: true, devices }) as const;
const failed = { type: 'completed', success: false } as const;

// A row holds a state, an action and the state that must follow. The device renamed 'Again' has a
// known `id`, so the first entry stays as it was.
test.each<[BleSearchState, BleSearchAction, BleSearchState]>([
  [found(nano), { type: 'start' }, ongoing()],
  [ongoing(nano), { type: 'add', device: { ...nano, name: 'Again' } }, ongoing(nano)],
  [ongoing(nano), { type: 'add', device: flex }, ongoing(nano, flex)],
  [found(nano), { type: 'add', device: flex }, ongoing(flex)],
  [ongoing(nano), { type: 'complete' }, found(nano)],
  [found(nano), { type: 'complete' }, found()],
  [ongoing(nano), { type: 'error' }, failed],
  [undefined, { type: 'permissions-failed' }, { type: 'permissions-failed' }],
  [ongoing(nano), { type: 'reset' }, undefined],
])('the search state %j after %j', (state, action, next) => {
  expect(bleSearchStateReducer(state, action)).toEqual(next);
});

/**
 * Unsubscribing takes the listener out of `all`, so the size of the set shows what is still
 * subscribed.
 */
function listeners<Listener>() {
  const all = new Set<Listener>();
  const add = (listener: Listener) => {
    all.add(listener);
    return () => void all.delete(listener);
  };
  return { all, add };
}

function madeUpLink() {
  const drops = listeners<() => void>();
  const link = { productName: '', exchange: vi.fn(), onDrop: drops.add, close: vi.fn() };
  return { ...link, drop: () => [...drops.all].map((hear) => hear()) };
}

function setUp(allowsSearch = async () => true) {
  const adapter = listeners<(state: AdapterState) => void>();
  const scans = listeners<DeviceSearch>();
  const usb = listeners<(event: 'add' | 'remove') => void>();
  /** Each waits until the test answers it. */
  const openings: PromiseWithResolvers<LedgerLink>[] = [];
  // `push` returns the new length, so the first opening has index 0. The signal passed in is
  // ignored, which lets a test answer an opening that was given up long ago.
  const open = () => openings[openings.push(Promise.withResolvers()) - 1]!.promise;
  const port: LedgerPort = {
    watchAdapter: adapter.add,
    search: scans.add,
    watchUsb: usb.add,
    openBle: open,
    openUsb: open,
  };
  const user = { allowsSearch, onPoweredOff: vi.fn(), onUnauthorized: vi.fn(), onScanError: vi.fn() };
  const connection = createConnection({ port, clock: realClock, user });
  return {
    ...connection,
    now: connection.state.get,
    user,
    openings,
    scans: scans.all,
    subscriptions: () => adapter.all.size + scans.all.size + usb.all.size,
    tellAdapter: (type: string) => [...adapter.all].map((hear) => hear({ type, available: type === 'PoweredOn' })),
    unplug: () => [...usb.all].map((hear) => hear('remove')),
    connect(type: 'ble' | 'hid') {
      const transport = madeUpLink();
      connection.setLedgerConnection(type === 'ble' ? { type, transport, device: nano } : { type, transport });
      return transport;
    },
  };
}

/**
 * Even with 0 ms the pending promise callbacks get their turn, such as the answer of
 * `allowsSearch`.
 */
const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms);
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe('the Bluetooth search', () => {
  test('scans once the adapter is there, begins anew when asked, and ends with the adapter', async () => {
    const phone = setUp();
    phone.startBleSearch();
    await pass();
    phone.tellAdapter('Unauthorized');
    expect([phone.now().bleSearchState, phone.user.onUnauthorized.mock.calls.length]).toEqual([undefined, 1]);
    phone.tellAdapter('PoweredOn');
    for (const scan of phone.scans) scan.onDevice(nano);
    // The adapter was available already, so no second scan starts and nano stays listed.
    phone.tellAdapter('PoweredOn');
    expect(phone.now().bleSearchState).toEqual(ongoing(nano));

    phone.startBleSearch();
    await pass();
    // The new run begins with its own `isAvailable` of false, so this event scans again and
    // empties the list. The size of 1 shows that the first scan was stopped.
    phone.tellAdapter('PoweredOn');
    expect([phone.now().bleSearchState, phone.scans.size]).toEqual([ongoing(), 1]);

    phone.tellAdapter('PoweredOff');
    expect(phone.user.onPoweredOff).toHaveBeenCalledOnce();
    expect([phone.now(), phone.subscriptions()]).toEqual([disconnected, 0]);
  });

  test.each([
    ['the permissions are refused', false, false],
    ['it was ended while they were asked for', true, true],
  ])("doesn't begin when %s", async (_, isAllowed, isReset) => {
    const phone = setUp(async () => isAllowed);
    phone.startBleSearch();
    // This comes before the answer of `allowsSearch` is heard, so the search has to remember that
    // it was ended.
    if (isReset) phone.reset();
    await pass();
    expect(phone.subscriptions()).toBe(0);
  });
});

describe('a lost link', () => {
  test('is opened again once, whatever events it raises, and gets a new client', async () => {
    const phone = setUp();
    const lost = phone.connect('hid');
    const client = phone.now().tonTransport;
    phone.unplug();
    // The unplugging has already unbound the link, so the drop finds no listener and no second
    // opening starts.
    lost.drop();
    expect([phone.openings.length, phone.now().isReconnectLedger]).toEqual([1, true]);

    const transport = madeUpLink();
    phone.openings[0]!.resolve(transport);
    // Goes far beyond the 10,000 ms of one try, to show that the time limit of a finished opening
    // does nothing to the new link.
    await pass(60_000);
    expect(phone.now()).toMatchObject({ ledgerConnection: { type: 'hid', transport }, isReconnectLedger: false });
    expect(phone.now().tonTransport).not.toBe(client);
    expect([lost.close.mock.calls.length, transport.close.mock.calls.length]).toEqual([1, 0]);
  });

  // A try takes 10,000 ms and the pause after it 1000, also after the last one: 2 × 11,000 =
  // 22,000 for Bluetooth, and 11,000 for the single try by USB.
  test.each([
    { type: 'ble', tries: 2, ms: 22_000 },
    { type: 'hid', tries: 1, ms: 11_000 },
  ] as const)('of $type is given up after $ms ms, and what opens late is closed', async ({ type, tries, ms }) => {
    const phone = setUp();
    phone.connect(type).drop();
    await pass(ms - 1);
    expect(phone.now().isReconnectLedger).toBe(true);
    await pass(1);
    expect(phone.now()).toEqual(disconnected);

    const late = madeUpLink();
    phone.openings[0]!.resolve(late);
    await pass(120_000);
    expect([phone.now(), phone.openings.length, phone.subscriptions()]).toEqual([disconnected, tries, 0]);
    expect(late.close).toHaveBeenCalled();
  });

  test('has both tries anew after each return', async () => {
    const phone = setUp();
    let link = phone.connect('ble');
    for (let drop = 0; drop < 2; drop++) {
      link.drop();
      phone.openings.at(-1)!.reject(new Error('Out of reach'));
      // The second opening begins only when the pause of 1000 ms is over. The count of tries
      // belongs to one reconnection, so the next drop starts from zero again.
      await pass(1000);
      link = madeUpLink();
      phone.openings.at(-1)!.resolve(link);
      await pass();
      expect(phone.now().ledgerConnection).toEqual({ type: 'ble', device: nano, transport: link });
    }
  });

  test.each(['a reset', 'another connection'])('is forgotten at %s', async (end) => {
    const phone = setUp();
    phone.connect('ble').drop();
    // `void` makes `other` undefined, which is just what the transport has to be after a reset.
    const other = end === 'a reset' ? void phone.reset() : phone.connect('hid');
    const late = madeUpLink();
    phone.openings[0]!.resolve(late);
    await pass(60_000);
    expect(phone.now().ledgerConnection?.transport).toBe(other);
    expect([phone.now().isReconnectLedger, phone.openings.length]).toEqual([false, 1]);
    expect(late.close).toHaveBeenCalled();
  });
});

// At 21,000 ms the first try has ended, at 20,000, and the second has begun after its pause, at
// 20,200. So the reset meets two openings, and no third may follow.
test.each([
  { end: 'five tries', after: 101_000, tries: 5 },
  { end: 'a reset', after: 21_000, tries: 2 },
])('the USB search fails after $end', async ({ end, after, tries }) => {
  const phone = setUp();
  // Caught at once, so that the rejection has a handler while the test is still passing time.
  const failure = phone.startHIDSearch().catch(String);
  await pass(after);
  if (end === 'a reset') phone.reset();
  expect(await failure).toBe('Error: Failed to create HID transport');
  await pass(120_000);
  expect(phone.openings).toHaveLength(tries);
});

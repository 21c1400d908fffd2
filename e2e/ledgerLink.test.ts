/*
 * Checks the web Ledger port over Bluetooth and USB against a simulated device that runs in a
 * localnet. A test changes the device through localnet.control and then watches what reaches the
 * port's callbacks and promises. One localnet and one port serve the whole run, so the control
 * state is reset before a test starts, and tests that ran side by side would disturb one another.
 */
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { LedgerLink, LedgerPort } from '@/platform/ledgerLink.types';
import { createLedgerPort } from '@/platform/ledgerLink.web';
import { fromHex, toHex } from '@/ton/bytes';
import { type Localnet, startLocalnet } from '../localnet/start';

let localnet: Localnet;
let port: LedgerPort;
beforeAll(async () => {
  localnet = await startLocalnet({ port: 0, pace: 0, seeded: false });
  port = createLedgerPort(localnet.urls.service);
});
beforeEach(() => localnet.control.reset());
afterAll(() => localnet.close());

const version = 'e003000000';
const confirmAddress = 'e005010019068000002c8000025f80000000800000008000000080000000';

const ask = async (link: LedgerLink, command: string) => toHex(await link.exchange(fromHex(command)));
const until = (check: () => unknown) => vi.waitFor(check, { timeout: 10_000 });
/**
 * The double negation turns an absent screen into false, so the same helper waits for a prompt to
 * appear or, given false, to go away.
 */
const deviceAsks = (asks = true) => until(async () => expect(!!(await localnet.control.device()).screen).toBe(asks));

test('the search follows the adapter and the devices in range', async () => {
  const heard: unknown[] = [];
  const stop = port.watchAdapter(({ type, available }) => heard.push(`${type} ${available}`));
  port.search({ onDevice: ({ name }) => heard.push(name), onComplete() {}, onError: (error) => heard.push(error) });
  // Sorting leaves the order of the reports open. The same device is heard twice, so a listener
  // must expect duplicates.
  await until(() => expect(heard.sort()).toEqual(['Nano X 5A1C', 'Nano X 5A1C', 'PoweredOn true']));
  await expect(port.openBle('flex')).rejects.toThrow('out of reach');

  await localnet.control.device({ id: 'flex', inRange: true });
  await localnet.control.bluetooth({ state: 'PoweredOff', scanError: 'BluetoothScanStartFailed' });
  const failure = expect.objectContaining({ name: 'HwTransportError', type: 'BluetoothScanStartFailed' });
  await until(() => expect(heard).toEqual(expect.arrayContaining(['Flex 77B0', 'PoweredOff false', failure])));
  stop();
});

test('a prompt waits for the button; closing takes it away and is no drop', async () => {
  const link = await port.openBle('nano');
  const dropped = vi.fn();
  link.onDrop(dropped);
  expect([link.productName, await ask(link, version)]).toEqual(['Ledger Nano X', '0208019000']);

  const refused = ask(link, confirmAddress);
  await deviceAsks();
  await localnet.control.devicePress({ approve: false });
  // A refusal is an ordinary answer and resolves the exchange; closing the link, further down,
  // rejects it.
  expect(await refused).toBe('6985');

  const left = ask(link, confirmAddress);
  await deviceAsks();
  link.close();
  await expect(left).rejects.toThrow('disconnected');
  await deviceAsks(false);
  expect(dropped).not.toHaveBeenCalled();
  expect((await localnet.control.deviceLog()).map(({ command }) => command.slice(0, 4))).toEqual([
    'e003',
    'e005',
    'e005',
  ]);
});

test('a second command while one waits ends the link', async () => {
  const link = await port.openBle('nano');
  // Both exchanges fail, the waiting one too; Promise.all would report the first rejection and
  // hide the other.
  const outcomes = await Promise.allSettled([ask(link, confirmAddress), ask(link, version)]);
  expect(outcomes.map(({ status }) => status)).toEqual(['rejected', 'rejected']);
});

test('USB waits for a cable, and closing the app raises both events', async () => {
  await localnet.control.device({ plugged: false });
  const givenUp = new AbortController();
  const never = port.openUsb(givenUp.signal);
  givenUp.abort();
  await expect(never).rejects.toThrow();

  const events: string[] = [];
  const stop = port.watchUsb((event) => events.push(event));
  // Opening starts while nothing is plugged in, so awaiting it before the next line would hang.
  const opening = port.openUsb(new AbortController().signal);
  await localnet.control.device({ plugged: true });
  (await opening).onDrop(() => events.push('drop'));
  await until(() => expect(events).toEqual(['add']));
  await localnet.control.device({ appOpen: false });
  // Closing the app brings a remove and another add, next to the drop on the link itself. Sorting
  // leaves their order open.
  await until(() => expect(events.sort()).toEqual(['add', 'add', 'drop', 'remove']));
  stop();
});

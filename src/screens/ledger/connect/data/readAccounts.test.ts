/*
 * Runs `readAccounts` against a simulated device and checks the states it reports. Commands and
 * pauses raise one shared counter, so a test can lock the device or leave at an exact step, and no
 * real time passes.
 */
import { expect, test } from 'vitest';
import { createLedgerClient } from '@/ledger/createLedgerClient';
import { TestDevice } from '../../../../../localnet/hardware/device';
import { hardwareAccounts, models } from '../../../../../localnet/hardware/models';
import { type AccountsReading, readAccounts } from './readAccounts';

/** `meanwhile` hears each command and each pause. */
async function read(device: TestDevice, meanwhile: (step: number, leave: () => void) => void) {
  const leaving = new AbortController();
  const readings: AccountsReading[] = [];
  let steps = 0;
  const step = async () => meanwhile(++steps, () => leaving.abort());
  const client = createLedgerClient((command) => step().then(() => device.exchange(command)));
  const report = (reading: AccountsReading) => readings.push(reading);
  await readAccounts(client, { isTestnet: true, signal: leaving.signal, wait: step, report });
  return { states: readings.map(({ state }) => state), last: readings.at(-1), steps };
}

// The device is locked for steps 5 to 8. The first pass has reported `loading` before it meets the
// lock, the second meets it before `loading`, and a later one starts again and gets all ten
// accounts.
test('a lock in the middle of a pass is waited out, and testnet has its own accounts', async () => {
  const device = new TestDevice(models.nano.phrase);
  const { states, last } = await read(device, (step) => {
    device.locked = step >= 5 && step < 9;
  });
  expect(states).toEqual(['loading', 'locked-device', 'locked-device', 'loading', 'active']);
  expect(last).toHaveProperty('accs.length', 10);
  expect(last).toHaveProperty('accs.0.publicKey', hardwareAccounts.testnet.keys.publicKey);
});

test.each([{}, { locked: true }, { appOpen: false }])('it ends with its screen, at a device like %j', async (like) => {
  const device = Object.assign(new TestDevice(models.nano.phrase), like);
  // Leaving at step 6 has to stop everything: a count of exactly 6 proves that no command or pause
  // follows the abort.
  const { steps, states } = await read(device, (step, leave) => step === 6 && leave());
  expect(steps).toBe(6);
  expect(states).not.toContain('active');
});

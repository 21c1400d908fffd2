/*
 * Checks what the user is told when a signing on the Ledger fails. `handle` runs
 * `handleLedgerSignError` with a made-up device whose usual answers let an ordinary payload
 * through the checks, and a case overrides only the answer or the part of the failure it is about.
 * The mocked `showAlert` and the calls that `handle` returns then show which alert or which offer
 * to connect came of it.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { DeviceStatusError, LockedDeviceError, OtherDeviceError } from '@/ledger/errors';
import type { LedgerClient } from '@/ledger/LedgerClient.types';
import { LostLinkError } from '@/platform/ledger/link';
import { showAlert } from '@/ui/feedback/showAlert';
import { handleLedgerSignError, type SignFailure } from './handleLedgerSignError';

// Vitest moves this above the imports, so the handler gets the mock too.
vi.mock('@/ui/feedback/showAlert', () => ({ showAlert: vi.fn() }));
// `void` matters here: `mockClear` returns the mock, and Vitest would call a function returned
// from `beforeEach` as clean-up.
beforeEach(() => void vi.mocked(showAlert).mockClear());

const refused = new DeviceStatusError(0x6985);
/**
 * Rejects only when it is called, so no rejection lies unhandled while the table is built.
 */
const fails = (error: Error) => () => Promise.reject(error);
const version = (text: string) => ({ getVersion: async () => text });
const blind = { getSettings: async () => ({ blindSigningEnabled: true, expertMode: false }) };

/**
 * The app counts as closed until the question number `count`. The table expects 10 to be in time
 * and 11 to be too late.
 */
function opensAtPoll(count: number) {
  let polls = 0;
  return { isAppOpen: async () => ++polls >= count };
}

async function handle(failure: Partial<SignFailure>, device: Partial<LedgerClient> | null) {
  const usual = {
    ...opensAtPoll(1),
    ...version('2.4.1'),
    getAddress: async () => ({}),
    getSettings: async () => ({ blindSigningEnabled: false }),
  };
  const tonTransport = device ? ({ ...usual, ...device } as LedgerClient) : undefined;
  const calls = { callback: vi.fn(), goBack: vi.fn(), onShowLedgerConnectionError: vi.fn(), onOtherLedger: vi.fn() };
  const ledgerContext = { ...calls, tonTransport };
  const wait = async () => {};
  // `calls` serves as `navigation` as well, since it has `goBack`. `failure` comes last so that a
  // case can replace `error` or add `type` and `auth`.
  await handleLedgerSignError({ error: refused, ...calls, navigation: calls, ledgerContext, wait, ...failure });
  return calls;
}

const rejected = 'Transaction rejected';
const openApp = [rejected, 'Please, open the TON app on your Ledger'];
const update = [rejected, 'Please update the TON app in Ledger Live to the latest version'];
const allowBlind = [rejected, 'Please, allow blind sign in TON Ledger app'];
const reconnect = [rejected, 'Please, reconnect Ledger and try again'];
const onLedger = [rejected, 'Rejected on Ledger'];

test.each<[string, Partial<SignFailure>, Partial<LedgerClient>, string[], goesBack?: boolean]>([
  ['a lock', { error: new LockedDeviceError() }, {}, ['Unlock your Ledger']],
  [
    'a lock at a sign-in',
    { error: new LockedDeviceError(), auth: true },
    {},
    ['Failed to authorize', 'Unlock your Ledger'],
  ],
  ['an app that stays closed', {}, opensAtPoll(11), openApp],
  ['an app that opens in time', {}, opensAtPoll(10), onLedger],
  ['an app that gives no key', {}, { getAddress: fails(new LockedDeviceError()) }, openApp],
  ['version 2.4.0', { type: 'unsafe' }, version('2.4.0'), update],
  ['version 1.9.9', {}, version('1.9.9'), update],
  ['a version that is none', {}, version('new'), update],
  ['version 2.10.0', {}, version('2.10.0'), onLedger],
  ['unreadable settings', { type: 'unsafe' }, { getSettings: fails(refused) }, reconnect],
  ['a blind payload that is not allowed', { type: 'unsafe' }, {}, allowBlind],
  ['a blind payload that is', { type: 'unsafe' }, blind, onLedger],
  ["the device's own word for that", { type: 'comment', error: new DeviceStatusError(0xbd00) }, {}, allowBlind],
  ['a refused sign-in', { auth: true }, {}, ['Failed to authorize', 'Rejected on Ledger']],
  ['anything else', { error: new Error('Unreadable') }, {}, reconnect, true],
])('%s', async (_, failure, device, [title, message], goesBack = false) => {
  const { callback, goBack } = await handle(failure, device);
  const alerts = vi.mocked(showAlert).mock.calls;
  expect(alerts.map((alert) => [alert[0], alert[1]])).toEqual([[title, message]]);
  expect(callback.mock.calls).toEqual([[false, null]]);
  // Presses the first button, if there is one. The alert for a refusal has a button without
  // `onPress`, so only the last row goes back.
  alerts[0]![2]?.[0]?.onPress?.();
  expect(goBack).toHaveBeenCalledTimes(goesBack ? 1 : 0);
});

test.each<[string, Partial<SignFailure>, Partial<LedgerClient> | null]>([
  ['without a device', {}, null],
  // Its client stays while the link is opened again.
  ['for a device that went out of reach', { error: new LostLinkError() }, {}],
])('%s it offers to connect one, and goes back only if that is declined', async (_, failure, device) => {
  const { goBack, onShowLedgerConnectionError } = await handle(failure, device);
  expect(goBack).not.toHaveBeenCalled();
  // `goBack` itself is handed over, for the case that the user declines.
  expect(onShowLedgerConnectionError.mock.calls).toEqual([[goBack]]);
  expect(showAlert).not.toHaveBeenCalled();
});

test("for another device than the account's it stays, and offers to connect the right one", async () => {
  const { goBack, onOtherLedger } = await handle({ error: new OtherDeviceError() }, {});
  expect([goBack.mock.calls, onOtherLedger.mock.calls]).toEqual([[], [[rejected]]]);
});

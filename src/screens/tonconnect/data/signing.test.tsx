/*
 * Puts createSigning through its paces with two stored wallets and a fake screen, and renders
 * nothing. The request names the second wallet while the first is selected, so a mix-up of the two
 * would show in the answer's address. What reaches the callback is collected in an array, which
 * tells one answer from none or two.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { setAppState, type WalletAccount } from '@/core/appState/appState';
import { WalletVersions } from '@/ton/wallets/versions';
import type { RpcAnswer } from '@/tonconnect/protocol';
import { type Person, people } from '../../../../localnet/people';
import { createSigning } from './signing';

const accountOf = ({ wallet: { address }, keys }: Person): WalletAccount => ({
  address,
  addressString: address.toString(),
  publicKey: keys.publicKey,
  secretKeyEnc: keys.publicKey,
  utilityKey: keys.publicKey,
  version: WalletVersions.v4R2,
});
const [selected, asked] = [accountOf(people.alice), accountOf(people.boris)];
const keys = { keyPair: people.boris.keys, mnemonics: [] };
const refusal = { id: '7', error: { code: 300, message: 'Canceled by the user' } };

beforeEach(() => setAppState({ addresses: [selected, asked], selected: 0 }, false));

function open(url = 'App.test') {
  const answers: RpcAnswer[] = [];
  const screen = { authenticate: vi.fn(async () => keys), showError: vi.fn(), leave: vi.fn() };
  const app = { url, name: 'App', iconUrl: '', manifestUrl: '', date: 0, autoConnectDisabled: false };
  const request = { method: 'signData' as const, params: [{ type: 'text', text: 'Hi' }] as never, id: '7' };
  const params = {
    data: { request, app, address: asked.addressString },
    callback: (one: RpcAnswer) => answers.push(one),
  };
  return { answers, screen, signing: createSigning(params, screen) };
}

test('the wallet that was asked signs, once, also after a cancelled PIN code, and with the time of the answer', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: 0 });
  onTestFinished(() => void vi.useRealTimers());
  const { answers, screen, signing } = open();
  // The first unlocking rejects, as a cancelled PIN code does. The second moves the clock from 0
  // to 60 seconds before it yields the keys, so a timestamp of 60 proves that the time is read
  // after the unlocking.
  screen.authenticate.mockRejectedValueOnce('canceled').mockImplementationOnce(async () => {
    vi.setSystemTime(60_000);
    return keys;
  });
  // Press one is cancelled, press two signs, and press three finds the request over: hence two
  // unlockings.
  for (let press = 0; press < 3; press++) await signing.sign();
  signing.close();
  const unlocking = [{ selectedAccount: asked, cancelable: true }];
  expect(screen.authenticate.mock.calls).toEqual([unlocking, unlocking]);
  const result = { address: asked.address.toRawString(), domain: 'app.test', timestamp: 60 };
  expect(answers).toMatchObject([{ id: '7', result }]);
  expect(screen.showError).not.toHaveBeenCalled();
});

test('a screen that goes while the keys open refuses, and nothing is signed', async () => {
  const { answers, signing } = open();
  const press = signing.sign();
  // The press is still waiting for its keys here, so the refusal is out before they arrive.
  signing.close();
  await press;
  expect(answers).toEqual([refusal]);
});

test('a failure is shown, and leaves the request open', async () => {
  // Only the URL differs from the other tests, and it alone makes the signing fail.
  const { answers, screen, signing } = open('tg://app.test');
  await signing.sign();
  expect([screen.showError.mock.calls.length, answers]).toEqual([1, []]);
  signing.close();
  expect(answers).toEqual([refusal]);
});

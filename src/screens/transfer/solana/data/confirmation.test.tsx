/*
 * Tests what a confirmation does between Confirm and its caller's answer. Each test opens one on a
 * fake screen and passes its own function in place of signing and sending, which calls `onPost` or
 * `onTaken` as the real one would. What counts is which alerts, callbacks and ways off the screen
 * follow.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { WalletAccount } from '@/core/appState/appState';
import { t } from '@/i18n/t';
import type { SolanaTransferParams } from '@/navigation/params/solana';
import { showAlert } from '@/ui/feedback/showAlert';
import { people } from '../../../../../localnet/people';
import { createSolanaConfirmation } from './confirmation';
import type { Posted, Signer } from './signAndSend';

vi.mock('@/ui/feedback/showAlert');
afterEach(() => void vi.clearAllMocks());

const { keys: keyPair } = people.alice;
/**
 * 5 × 10^8 lamports are 0.5 SOL, the amount that the last test looks for in the alert.
 */
const tx = { amount: 5n * 10n ** 8n, token: null, target: 'Deposit' };
const content = { type: 'tx', tx } as const;
const sent: Posted = { signature: 'Signature', content, outcome: { status: 'sent' } };

type Params = Extract<SolanaTransferParams, { type: 'order' }>;

/**
 * `more` is spread last, so it can also take the callback away with `undefined`. Keys are handed
 * out at once.
 */
function open(more: Partial<Params> = {}) {
  const callback = vi.fn();
  const screen = { authenticate: async () => ({ keyPair, mnemonics: [] }), leave: vi.fn(), goBack: vi.fn() };
  const order = { type: 'solana', target: 'Deposit', token: null, amount: 1n, comment: '' } as const;
  const confirmation = createSolanaConfirmation(
    { type: 'order', order, callback, ...more },
    { account: { publicKey: keyPair.publicKey } as WalletAccount, network: { isTestnet: false } },
    screen,
  );
  return { confirmation, callback, screen };
}

// `validUntil` is in seconds, so 1 is long past on the chain's clock.
test('an order whose time is up is not signed', async () => {
  const { confirmation, callback } = open({ validUntil: 1 });
  const signAndSend = vi.fn(async () => sent);
  await confirmation.confirm(signAndSend);
  expect([signAndSend.mock.calls, callback.mock.calls]).toEqual([[], []]);
  expect(vi.mocked(showAlert).mock.calls[0]?.[0]).toBe(t('products.transactionRequest.expired'));
});

test('a bill that was paid while its second payment was being signed is not paid again', async () => {
  const { confirmation, callback } = open({ isDue: () => false });
  const post = vi.fn(async () => sent);
  // `onPost` asks `isDue` once more and rejects when nothing is due, so `post` is never reached.
  await confirmation.confirm(async ({ onPost }: Signer) => {
    await onPost?.();
    return post();
  });
  expect([post.mock.calls, callback.mock.calls]).toEqual([[], []]);
  expect(showAlert).toHaveBeenCalledWith(t('transfer.outcome.wentThrough'));
});

// `taken` never settles, and neither does `confirm`. It is therefore not awaited; a timer of 0
// lets the steps before it run.
test('the screen leaves as soon as a payment is out, unless somebody waits for its outcome', async () => {
  const taken = async ({ onTaken }: Signer) => {
    onTaken?.();
    return new Promise<never>(() => {});
  };
  for (const callback of [undefined, vi.fn()]) {
    const { confirmation, screen } = open({ callback });
    void confirmation.confirm(taken);
    await new Promise((done) => setTimeout(done));
    expect(screen.leave).toHaveBeenCalledTimes(callback ? 0 : 1);
  }
});

// The same result is returned twice. After `onTaken` it only goes back, without an alert; in the
// second attempt, which never calls it, the failure is shown with the payment's name.
test('what fails after it was out is left to the news, and its caller can pay again', async () => {
  const { confirmation, callback, screen } = open();
  const failed = { ...sent, outcome: { status: 'failed', error: 'Expired' } } as const;
  await confirmation.confirm(async ({ onTaken }: Signer) => {
    onTaken?.();
    return failed;
  });
  expect([vi.mocked(showAlert).mock.calls, callback.mock.calls]).toEqual([[], []]);
  expect(screen.goBack).toHaveBeenCalledOnce();
  await confirmation.confirm(async () => failed);
  const messages = vi.mocked(showAlert).mock.calls.map(([, message]) => message);
  expect(messages).toEqual([expect.stringMatching(/^0\.5 SOL to .+\n/)]);
});

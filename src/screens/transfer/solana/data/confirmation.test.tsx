import { afterEach, expect, test, vi } from 'vitest';
import type { WalletAccount } from '@/core/appState/appState';
import { t } from '@/i18n/t';
import { showAlert } from '@/ui/feedback/showAlert';
import { people } from '../../../../../localnet/people';
import { createSolanaConfirmation } from './confirmation';
import type { Posted, Signer } from './signAndSend';

vi.mock('@/ui/feedback/showAlert');
afterEach(() => void vi.clearAllMocks());

const { keys: keyPair } = people.alice;
const sent: Posted = { signature: 'Signature', outcome: { status: 'sent' } };

function open(more: { validUntil?: number; isDue?: () => boolean } = {}) {
  const callback = vi.fn();
  const order = { type: 'solana', target: 'Deposit', token: null, amount: 1n, comment: '' } as const;
  const confirmation = createSolanaConfirmation(
    { type: 'order', order, callback, ...more },
    { account: { publicKey: keyPair.publicKey } as WalletAccount, network: { isTestnet: false } },
    { authenticate: async () => ({ keyPair, mnemonics: [] }), leave() {}, goBack() {} },
  );
  return { confirmation, callback };
}

test('an order whose time is up is not signed', async () => {
  const { confirmation, callback } = open({ validUntil: 1 });
  const signAndSend = vi.fn(async () => sent);
  await confirmation.confirm(signAndSend);
  expect([signAndSend.mock.calls, callback.mock.calls]).toEqual([[], []]);
  expect(vi.mocked(showAlert).mock.calls[0]?.[0]).toBe(t('transfer.error.invalidTransaction'));
});

test('a bill that was paid while its second payment was being signed is not paid again', async () => {
  const { confirmation, callback } = open({ isDue: () => false });
  const post = vi.fn(async () => sent);
  await confirmation.confirm(async ({ onPost }: Signer) => {
    await onPost?.();
    return post();
  });
  expect([post.mock.calls, callback.mock.calls]).toEqual([[], []]);
  expect(showAlert).toHaveBeenCalledWith(t('transfer.outcome.wentThrough'));
});

test('whoever goes back to the filled form while his payment is out hears that it went through', async () => {
  const { confirmation, callback } = open();
  await confirmation.confirm(async ({ onPost }: Signer) => {
    await onPost?.();
    confirmation.close();
    return sent;
  });
  expect(callback.mock.calls).toEqual([[true, 'Signature']]);
  expect(showAlert).toHaveBeenCalledWith(t('transfer.outcome.wentThrough'));
});

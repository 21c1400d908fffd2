import { expect, onTestFinished, test } from 'vitest';
import { sharedStoragePersistence } from '@/core/stores/storage';
import { mainnet, openPaymentRig, personOf } from '@/testing/paymentRig';
import { openSolanaRig } from '@/testing/solanaRig';
import stored from '@/testing/storedTransfers.json' with { type: 'json' };
import { WalletVersions } from '@/ton/wallets/versions';
import { sampleWallets } from '../../../localnet/people';
import { pay } from '../../../localnet/ton/treasury';
import { pendingSolanaTransactionsState, pendingTransactionsState } from './pendingTransfers';
import { readStoredWallets } from './storedTransfers';

// What the versions before `Life` have stored: of each kind, its key and its text.

const ownerOf = (text: string) => text.split('/')[2]!;

test('what older versions have stored on TON goes on as it stood', { timeout: 60_000 }, async () => {
  const rig = await openPaymentRig();
  const kinds = Object.keys(stored.ton);
  const walletOf = (kind: string) =>
    (kind === 'lapsed' ? sampleWallets.v1R1 : personOf(kind, WalletVersions.v5R1)).wallet;
  pay(rig.chain, { to: walletOf('open').address, value: 10n ** 10n });
  await rig.pass(3);
  for (const [key, text] of Object.values(stored.ton)) rig.store.set(key!, text!);

  const news: string[] = [];
  const listen = () =>
    rig.openTransfers.listen(({ address, outcome, isCorrection, heard }) => {
      const kind = kinds.find((kind) => walletOf(kind).address.equals(address));
      news.push(`${kind}: ${outcome.status}${isCorrection ? ', after all' : ''}`);
      heard();
    });
  const rows = () =>
    kinds.flatMap((kind) =>
      pendingTransactionsState.get(walletOf(kind).address, mainnet).map(({ status }) => `${kind}: ${status}`),
    );
  rig.restart();
  expect(rows()).toEqual(['open: pending', 'refused: timed-out', 'lapsed: timed-out', 'failed: timed-out']);
  await expect(rig.openTransfers.prepareSigning(walletOf('open'), mainnet)).rejects.toMatchObject({
    reason: 'earlierOpen',
  });
  listen();
  await rig.pass(5);
  expect(news.splice(0).sort()).toEqual([
    'closed: sent, after all',
    'failed: notSent',
    'landed: sent',
    'lapsed: lapsed',
    'open: sent',
    'refused: notSent',
  ]);
  for (const kind of kinds) await rig.run(rig.openTransfers.prepareSigning(walletOf(kind), mainnet));
  rig.restart();
  listen();
  expect([news, rows()]).toEqual([[], []]);
  await rig.close();
});

test('what older versions have stored on Solana goes on as it stood', { timeout: 60_000 }, async () => {
  const rig = await openSolanaRig();
  for (const [key, text] of Object.values(stored.solana)) rig.store.set(key!, text!);
  const rows = () =>
    Object.entries(stored.solana).flatMap(([kind, [key]]) =>
      pendingSolanaTransactionsState.get(ownerOf(key!), mainnet).map(({ status }) => `${kind}: ${status}`),
    );
  rig.restart();
  expect(rows()).toEqual(['open: pending', 'unwired: pending', 'failed: timed-out']);
  const news: string[] = [];
  rig.transfers.listen(({ outcome, isCorrection, heard }) => {
    news.push(outcome.status + (isCorrection ? ', after all' : ''));
    heard();
  });
  for (const kind of ['open', 'unwired'] as const) {
    const next = rig.transfers.prepareSigning(ownerOf(stored.solana[kind][0]!), mainnet);
    await expect(next).rejects.toThrow('earlierOpen');
  }
  expect(news.splice(0).sort()).toEqual(['failed', 'sent', 'sent, after all']);
  // This chain has never seen them.
  await rig.pass(100);
  expect([news, rig.store.keys()]).toEqual([['failed', 'failed'], []]);
  await rig.close();
});

test('a stored transfer that is damaged hides no open one', () => {
  const [key, text] = stored.ton.open as [string, string];
  const wallet = JSON.parse(text);
  const [open] = wallet.transfers;
  const damaged = [null, {}, { ...open, lastLt: 'x' }, { ...open, body: 'x' }, { ...open, seqno: '1' }];
  const read = (record: object) => {
    sharedStoragePersistence.set(key, JSON.stringify({ ...wallet, ...record }));
    return readStoredWallets(sharedStoragePersistence).flatMap(({ transfers }) => transfers.map(({ seqno }) => seqno));
  };
  onTestFinished(() => sharedStoragePersistence.clearAll());
  expect(read({ transfers: [...damaged, open] })).toEqual([open.seqno]);
  expect(read({ transfers: [{ ...open, record: { fees: 'x' } }], lastSeen: 7 })).toEqual([open.seqno]);
});

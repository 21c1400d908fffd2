/*
 * Stores wallets with `storeWallet` and reads them back with `readStoredWallets`, so that encoding
 * and tolerant reading are checked as a pair. All tests share one storage, which is emptied after
 * each, as `read` gathers the transfers of every wallet it finds there.
 */
import { afterEach, expect, test } from 'vitest';
import { sharedStoragePersistence as store } from '@/core/stores/storage';
import { mainnet } from '@/testing/paymentRig';
import { Address } from '@/ton/address';
import { Cell } from '@/ton/cell/Cell';
import { readStoredWallets, type StoredTransfer, storeWallet, walletKey } from './storedTransfers';

const address = new Address(0, new Uint8Array(32).fill(1));
/**
 * Has every field that a transfer must have, and none of the optional ones. `nodeTime` and
 * `signedAt` are the same moment, in seconds and in milliseconds.
 */
const transferOf = (life: StoredTransfer['life'], seqno = 0): StoredTransfer => ({
  publicKey: new Uint8Array(32),
  hasSeqnoInData: false,
  body: Cell.EMPTY,
  external: Cell.EMPTY,
  seqno,
  expiry: null,
  messageCount: 1,
  viaRelay: false,
  block: 1,
  lastLt: 5n,
  nodeTime: 1_800_000_000,
  signedAt: 1_800_000_000_000,
  life,
});
const read = () => readStoredWallets(store).flatMap(({ transfers }) => transfers);

afterEach(() => store.clearAll());

test('a transfer is read as it stood, but for nobody waiting any more', () => {
  const seen = { block: 7, now: 1_800_000_007 };
  const transfers = [
    transferOf({ stage: 'landed', isWrittenOff: true, unread: { status: 'sent', missing: 1, lt: 6n, ...seen } }),
    transferOf({ stage: 'failed', unread: { status: 'notSent', reason: 'expired', ...seen } }),
    transferOf({
      stage: 'givenUp',
      isWrittenOff: true,
      unread: { status: 'notSent', reason: 'refused', refusal: 'No' },
    }),
    transferOf({ stage: 'taken', isWrittenOff: true, isForPage: true }),
  ];
  storeWallet(store, { address, network: mainnet, transfers, lastSeen: seen });
  // No sender is left to get an answer after a start, so 'taken' comes back as 'unknown'. Both
  // flags have to survive that.
  const awaited = { ...transfers[3], life: { stage: 'unknown', isWrittenOff: true, isForPage: true } };
  expect(read()).toEqual([...transfers.slice(0, 3), awaited]);
});

test('what a batch has taken is read again, also where an earlier version has kept nothing of it', () => {
  const tokens = [{ master: address, symbol: 'BEAN', decimals: 2, amount: 700n }];
  // The first body lacks all optional fields and still has to be readable. In the second, the
  // currency's key 100 turns into text in JSON and has to come back as the same key.
  const bodies = [{ type: 'batch' }, { type: 'batch', tokens, coins: 5n, extraCurrency: { 100: 7n } }] as const;
  const transfers = bodies.map((body) => ({
    ...transferOf({ stage: 'unknown' }),
    record: { fees: 1n, amount: -6n, address: null, body },
  }));
  storeWallet(store, { address, network: mainnet, transfers });
  expect(read().map(({ record }) => record?.body)).toEqual(bodies);
});

test('a stored transfer that is damaged hides no open one', () => {
  storeWallet(store, { address, network: mainnet, transfers: [transferOf({ stage: 'sending' }, 7)] });
  const key = walletKey(address, mainnet);
  // The text is changed in its stored form, below the codecs, because `storeWallet` would refuse
  // such values.
  const { version, record } = JSON.parse(store.getString(key)!);
  const [open] = record.transfers;
  const readWith = (changes: object) => {
    store.set(key, JSON.stringify({ version, record: { ...record, ...changes } }));
    return read().map(({ seqno }) => seqno);
  };
  // Each has one kind of damage: no object, no fields, a number or a cell that its decoder can't
  // read, and a `seqno` of the wrong type.
  const damaged = [null, {}, { ...open, lastLt: 'x' }, { ...open, body: 'x' }, { ...open, seqno: '1' }];
  expect(readWith({ transfers: [...damaged, { ...open, life: 'x' }, open] })).toEqual([7]);
  // Neither `record` nor `lastSeen` is worth losing the transfer for: both fall back to undefined.
  expect(readWith({ transfers: [{ ...open, record: { fees: 'x' } }], lastSeen: 7 })).toEqual([7]);
});

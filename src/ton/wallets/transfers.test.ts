/*
 * Runs requests of the wallet classes through contract code on a local account and checks which
 * are accepted. `post` wraps a request in an external message and runs it at a fixed time; an
 * accepted one returns a new account cell, which the next round must start from. The other tests
 * check signers, limits, the expiry, and how the sequence number is read from a method and from
 * the data.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { writeAccount } from '../../../localnet/ton/account';
import { runMessage, runMethod } from '../../../localnet/ton/oneAccount';
import { Address } from '../address';
import { beginCell } from '../cell/Builder';
import type { Cell } from '../cell/Cell';
import type { ContractProvider } from '../client/provider.types';
import { commentBody } from '../comment';
import { keyPairFromSeed, sign } from '../keys/sign';
import { external, internal, storeMessage } from '../tlb/message';
import { TupleReader } from '../tlb/stack';
import { loadTransaction } from '../tlb/transaction';
import {
  versionsBeforeV4,
  WalletContractV1R1,
  WalletContractV1R2,
  WalletContractV1R3,
  WalletContractV2R1,
  WalletContractV2R2,
  WalletContractV3R1,
  WalletContractV3R2,
  WalletContractV4,
} from './classic';
import { validUntil } from './transfer';
import { WalletContractV5R1 } from './v5r1/WalletContractV5R1';
import type { WalletContract } from './WalletContract';
import { WalletContractV5 } from './WalletContractV5';

const { publicKey, secretKey } = keyPairFromSeed(new Uint8Array(32).fill(7));
const receiver = new Address(0, new Uint8Array(32).fill(1));
const now = 1_790_000_000;
const ton = 1_000_000_000n;

const message = internal({ to: receiver, value: ton, bounce: false, body: commentBody('hello') });
/**
 * The expiry lies a minute after the time passed to `runMessage`, so no request is refused for
 * being late.
 */
const common = { secretKey, sendMode: 3, timeout: now + 60 };

const post = (account: Cell, wallet: WalletContract, request: Cell, init?: WalletContract['init']) =>
  runMessage(account, cellOf(external({ to: wallet.address, init, body: request })), now);

const cellOf = (one: Parameters<typeof storeMessage>[0]) => beginCell().storeWritable(storeMessage(one)).endCell();

function flipBit(cell: Cell, at: number): Cell {
  const bits = cell.beginParse().loadBits(cell.bitLength);
  // Bits count from the highest of each byte: for bit 300 this is byte 37 and mask 0x08, as 300 =
  // 37 * 8 + 4.
  bits[at >> 3]! ^= 0x80 >> (at & 7);
  // The exact bit length leaves out the padding of the last byte, so only the chosen bit differs.
  const changed = beginCell().storeBits(bits, 0, cell.bitLength);
  for (const ref of cell.refs) changed.storeRef(ref);
  return changed.endCell();
}

const one = { message };
const many = { messages: [message, message] };

test.each([
  ['V1R1', WalletContractV1R1, one],
  ['V1R2', WalletContractV1R2, one],
  ['V1R3', WalletContractV1R3, one],
  ['V2R1', WalletContractV2R1, many],
  ['V2R2', WalletContractV2R2, many],
  ['V3R1', WalletContractV3R1, many],
  ['V3R2', WalletContractV3R2, many],
  ['V4R2', WalletContractV4, many],
  ['V5R1', WalletContractV5R1, many],
])('the contract of %s accepts our transfers, and none with a changed bit', (_, Wallet, content) => {
  const wallet: WalletContract = Wallet.create({ workchain: 0, publicKey });
  // Enough for three rounds of two messages with 1 TON each, plus fees.
  let account = writeAccount({ address: wallet.address, balance: 10n * ton });

  for (const seqno of [0, 1, 2]) {
    // Each row pairs a class with the content it takes, but the compiler sees only the union of
    // them, hence the casts.
    const request = wallet.createTransfer({ ...common, ...content, seqno } as never) as Cell;
    // The first message must bring code and data, as the account has none before it.
    const init = seqno === 0 ? wallet.init : undefined;
    // In V1 to V4 the signature fills bits 0 to 511, so the first three places hit it. Bit 520 and
    // the last one fall in the signed part, the last in a send mode.
    for (const at of [0, 300, 511, 520, request.bitLength - 1]) {
      expect(post(account, wallet, flipBit(request, at), init).accepted, `bit ${at} changed`).toBe(false);
    }

    const result = post(account, wallet, request, init);
    if (!result.accepted) throw new Error(result.error);
    const sent = loadTransaction(result.transaction.beginParse()).outMessages;
    expect(sent).toHaveLength('messages' in content ? 2 : 1);
    // The new account holds the raised sequence number. That is why the same request fails on it
    // below and the next round's number fits.
    account = result.account;
    expect(post(account, wallet, request).accepted, 'the same request again').toBe(false);
  }
});

test('a signer elsewhere gives the same request as the key', async () => {
  const wallet = WalletContractV4.create({ workchain: 0, publicKey });
  // The timeout is fixed, since a default taken from the clock could differ between the two
  // requests and make them unequal.
  const transfer = { seqno: 5, timeout: now, messages: [message] };
  const signer = async (request: Cell) => sign(request.hash(), secretKey);
  const request = wallet.createTransfer({ ...transfer, secretKey });
  expect((await wallet.createTransfer({ ...transfer, signer })).equals(request)).toBe(true);
  // A signer that fails rejects the transfer's promise; no request comes out.
  await expect(wallet.createTransfer({ ...transfer, signer: () => Promise.reject(new Error('No')) })).rejects.toThrow();
});

test('a transfer takes four messages at most, and a send mode of 0 as it is', () => {
  const wallet = WalletContractV4.create({ workchain: 0, publicKey });
  const transfer = (count: number, sendMode?: number) =>
    wallet.createTransfer({ seqno: 5, secretKey, sendMode, messages: Array.from({ length: count }, () => message) });
  // 512 bits of signature, then 32 each for wallet id, expiry and sequence number, and 8 for the
  // kind of request: 512 + 96 + 8 = 616. The send mode of the first message follows.
  expect(transfer(0).bitLength).toBe(616);
  expect(() => transfer(5)).toThrow('Maximum number of messages in a single transfer is 4');
  expect(transfer(1, 0).beginParse().skip(616).loadUint(8)).toBe(0);
  expect(transfer(1).beginParse().skip(616).loadUint(8)).toBe(1);
});

test('only a wallet that was used has an expiry, a minute from now unless given', () => {
  // Registered before the clock is changed, so the real one returns even if a check fails.
  onTestFinished(() => void vi.useRealTimers());
  // The 999 milliseconds show that the time is rounded down: the default expiry below is
  // 1_790_000_000 + 60.
  vi.setSystemTime(1_790_000_000_999);
  expect(validUntil({ seqno: 0, timeout: 5 })).toBe(0xffffffff);
  expect(validUntil({ seqno: 1, timeout: 5 })).toBe(5);
  // A timeout of 0 counts as not given.
  expect(validUntil({ seqno: 1, timeout: 0 })).toBe(1_790_000_060);
});

test('the sequence number is what method and data agree on, in each version', async () => {
  for (const version of [...versionsBeforeV4, WalletContractV4, WalletContractV5R1]) {
    const wallet: WalletContract = version.create({ workchain: 0, publicKey });
    const { code, data: unused } = wallet.init;
    // Rebuilds the initial data as it would be after that many requests. V5 data has a bit before
    // the number, which is copied first; all that follows the number stays as it was.
    const after = (requests: number) => {
      const rest = unused.beginParse();
      const data = beginCell();
      if (wallet instanceof WalletContractV5) data.storeBit(rest.loadBit());
      return data.storeUint(rest.loadUint(32) + requests, 32).storeSlice(rest);
    };
    const account = writeAccount({ address: wallet.address, balance: ton, code, data: after(7).endCell() });
    const seqno = (type: string, requests = 7) =>
      wallet.getSeqno({
        // The method runs on an account with 7 requests, while this data can be given another
        // count, so the two sources can be made to disagree.
        getState: async () => ({ state: { type, code: null, data: after(requests).endCell().toBoc() } }),
        get: async (method: string) => ({
          stack: new TupleReader(runMethod(wallet.address, account, method, [], now).stack),
        }),
      } as unknown as ContractProvider);
    expect([await seqno('active'), await seqno('frozen'), await seqno('uninit')]).toEqual([7, 0, 0]);
    // V1R1 reads the data alone, so it has nothing to compare with.
    if (version !== WalletContractV1R1) await expect(seqno('active', 6)).rejects.toThrow('contradict');
  }
});

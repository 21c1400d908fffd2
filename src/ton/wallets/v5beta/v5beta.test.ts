/*
 * Checks the beta V5 wallet by writing cells and reading them back field by field, with no
 * contract run. Actions pass through the writer and reader of the action list, and the signature
 * is checked against a signed cell rebuilt from the request. A stub provider stands in for the
 * chain.
 */
import { expect, test } from 'vitest';
import { Address } from '../../address';
import { beginCell } from '../../cell/Builder';
import type { Cell } from '../../cell/Cell';
import type { ContractProvider } from '../../client/provider.types';
import { keyPairFromSeed, verify } from '../../keys/sign';
import { bytes, int } from '../../tlb/codecs';
import { Dictionary } from '../../tlb/dictionary';
import { internal } from '../../tlb/message';
import { loadOutList } from '../../tlb/outList';
import { TupleReader } from '../../tlb/stack';
import type { OutActionV5 } from '../outActions';
import { loadOutListExtendedV5Beta, storeOutListExtendedV5Beta } from './actions';
import { WalletContractV5Beta } from './WalletContractV5Beta';
import { loadWalletIdV5Beta } from './walletId';

const { publicKey, secretKey } = keyPairFromSeed(new Uint8Array(32).fill(7));
const wallet = WalletContractV5Beta.create({ publicKey });
const to = new Address(0, new Uint8Array(32).fill(1));
const sendMsg = (value: bigint): OutActionV5 => ({ type: 'sendMsg', mode: 1, outMsg: internal({ to, value }) });
/**
 * Only the part of a loaded message that `toMatchObject` compares, so the fields filled in on
 * writing need not be listed.
 */
const coins = (value: bigint) => ({ type: 'sendMsg', mode: 1, outMsg: { info: { value: { coins: value } } } });
const allow: OutActionV5 = { type: 'addExtension', address: to };
const forbidKey: OutActionV5 = { type: 'setIsPublicKeyEnabled', isEnabled: false };

test('a request holds the wallet id, changes, then messages, and the signature of all that', () => {
  const actions = [allow, forbidKey, sendMsg(1n), sendMsg(2n)];
  const request = wallet.createRequest({ seqno: 7, timeout: 1_800_000_000, secretKey, actions }) as Cell;
  const slice = request.beginParse();
  expect(slice.loadUint(32)).toBe(0x7369676e);
  expect(loadWalletIdV5Beta(slice)).toEqual(wallet.walletId);
  expect([slice.loadUint(32), slice.loadUint(32)]).toEqual([1_800_000_000, 7]);
  // The 1 bit that opens a change, worth 2 ** 32 in front of a 32-bit tag, then the tag of
  // `addExtension`. Preloading leaves the slice where it is.
  expect(slice.preloadUint(33)).toBe(2 ** 32 + 0x1c40db9f);
  // Reads a clone, as the slice itself is still needed to reach the signature and the reference.
  expect(loadOutListExtendedV5Beta(slice.clone())).toMatchObject([allow, forbidKey, coins(1n), coins(2n)]);

  // The signature takes the last 512 bits and covers all bits before it, together with the
  // reference added below.
  const signed = beginCell().storeBits(request.beginParse().loadBits(request.bitLength), 0, request.bitLength - 512);
  const signature = slice.skip(slice.remainingBits - 512).loadBytes(64);
  expect(verify(signed.storeRef(slice.loadRef()).endCell().hash(), signature, publicKey)).toBe(true);
});

test('messages stand in the order of the request, and changes come before them', () => {
  const write = (actions: OutActionV5[]) => beginCell().storeWritable(storeOutListExtendedV5Beta(actions)).endCell();
  expect(loadOutList(write([sendMsg(1n), sendMsg(2n)]).refs[0]!.beginParse())).toMatchObject([coins(1n), coins(2n)]);
  // Even without messages the reference is there, and leads to an empty cell.
  expect(write([]).refs[0]!.bitLength).toBe(0);
  expect(() => write([sendMsg(1n), allow])).toThrow(
    "Can't serialize actions list: all extended actions must be placed before out actions",
  );
});

test("reads the extensions' addresses", async () => {
  const hash = new Uint8Array(32).fill(9);
  // Keys as the wallet stores them. Workchain -1 leaves the hash as it is, while workchain 0 flips
  // its last bit, so 09 at the end reads back as 08.
  const stored = new Dictionary(bytes(32), int(8)).set(hash, 0).set(new Uint8Array(32).fill(8), -1).toCell()!;
  const provider = {
    getState: async () => ({ state: { type: 'active' } }),
    get: async () => ({ stack: new TupleReader([{ type: 'cell', cell: stored }]) }),
  } as unknown as ContractProvider;
  // The dictionary goes through its keys in rising order, so the key of 08 bytes comes first
  // although it was set last.
  const [masterchain, basechain] = await wallet.getExtensionsArray(provider);
  expect(masterchain?.toRawString()).toBe(`-1:${'08'.repeat(32)}`);
  expect(basechain?.toRawString()).toBe(`0:${'09'.repeat(31)}08`);
});

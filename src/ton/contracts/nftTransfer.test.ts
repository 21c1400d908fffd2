/*
 * Checks readNftTransfer against a body built field by field, cut-off copies of it and a body of
 * another kind.
 */
import { expect, test } from 'vitest';
import { Address } from '../address';
import { beginCell } from '../cell/Builder';
import { commentBody } from '../comment';
import { readNftTransfer } from './nftTransfer';

test("an NFT's transfer says who gets what is left over, and is refused when it is cut off", () => {
  const [newOwner, rest] = [1, 2].map((byte) => new Address(0, new Uint8Array(32).fill(byte)));
  const head = beginCell().storeUint(0x5fcc3d14, 32).storeUint(0, 64).storeAddress(newOwner!).storeAddress(rest!);
  const body = head.storeMaybeRef(commentBody('claim')).storeCoins(7).storeBit(0).endCell();
  const read = { kind: 'nftTransfer', newOwner, responseDestination: rest, forwardTonAmount: 7n };
  expect(readNftTransfer(body)).toEqual(read);
  // The operation and query id take 96 bits and an address 267, so the cuts fall just before the
  // new owner and, at 96 + 267 = 363, just after it.
  for (const bits of [96, 363]) expect(() => readNftTransfer(body.part(0, bits, 0, 0))).toThrow();
  expect(readNftTransfer(commentBody('NFT'))).toBeNull();
});

import type { Address } from '../address';
import type { Cell } from '../cell/Cell';

const NFT_TRANSFER = 0x5fcc3d14;

/** What an owner asks of its NFT to pass it on (TEP-62). */
export interface NftTransfer {
  kind: 'nftTransfer';
  newOwner: Address;
}

/** Null for any other body. Raises for one that names no new owner. */
export function readNftTransfer(body: Cell): NftTransfer | null {
  if (body.isExotic || body.bitLength < 32) return null;
  const slice = body.beginParse();
  return slice.loadUint(32) === NFT_TRANSFER ? { kind: 'nftTransfer', newOwner: slice.skip(64).loadAddress() } : null;
}

import type { Address } from '../address';
import type { Cell } from '../cell/Cell';

const NFT_TRANSFER = 0x5fcc3d14;

/** What an owner asks of its NFT to pass it on (TEP-62). */
export interface NftTransfer {
  kind: 'nftTransfer';
  newOwner: Address;
  /** Gets the coins that are left over. */
  responseDestination: Address | null;
  /** Nanotons that go on to the new owner. */
  forwardTonAmount: bigint;
}

/** Null for any other body. Raises for one that is cut off. */
export function readNftTransfer(body: Cell): NftTransfer | null {
  if (body.isExotic || body.bitLength < 32) return null;
  const slice = body.beginParse();
  if (slice.loadUint(32) !== NFT_TRANSFER) return null;
  const newOwner = slice.skip(64).loadAddress();
  const responseDestination = slice.loadMaybeAddress();
  slice.loadMaybeRef();
  return { kind: 'nftTransfer', newOwner, responseDestination, forwardTonAmount: slice.loadCoins() };
}

/*
 * Writes and reads the wallet id of the beta V5 wallet as 80 bits: network 32, workchain 8,
 * version 8, subwallet 32. Both directions must keep this order.
 */
import { type Builder, beginCell } from '../../cell/Builder';
import { Slice } from '../../cell/Slice';

export interface WalletIdV5Beta {
  /** -239 on mainnet, -3 on testnet. */
  networkGlobalId: number;
  workchain: number;
  walletVersion: 'v5';
  subwalletNumber: number;
}

export const storeWalletIdV5Beta = (walletId: WalletIdV5Beta) => (builder: Builder) => {
  // The version 'v5' is written as 0, the one value that the reader accepts.
  builder
    .storeInt(walletId.networkGlobalId, 32)
    .storeInt(walletId.workchain, 8)
    .storeUint(0, 8)
    .storeUint(walletId.subwalletNumber, 32);
};

/** @param value - the stored 80-bit number, or 10 bytes that hold it */
export function loadWalletIdV5Beta(value: bigint | Uint8Array | Slice): WalletIdV5Beta {
  // A given slice is read in place, so its caller goes on right after the id.
  const field = value instanceof Slice ? value : toSlice(value);
  const networkGlobalId = field.loadInt(32);
  const workchain = field.loadInt(8);
  const version = field.loadUint(8);
  if (version !== 0) throw new Error(`Can't deserialize walletId: unknown wallet version ${version}`);
  return { networkGlobalId, workchain, walletVersion: 'v5', subwalletNumber: field.loadUint(32) };
}

function toSlice(value: bigint | Uint8Array): Slice {
  const field = beginCell();
  // Gives a negative number its 80-bit form: -1n becomes eighty 1 bits.
  if (typeof value === 'bigint') field.storeUint(BigInt.asUintN(80, value), 80);
  else field.storeBytes(value.subarray(0, 10));
  return field.endCell().beginParse();
}

import { type Builder, beginCell } from '../../cell/Builder';
import { Slice } from '../../cell/Slice';

/** Tells the wallets of one key apart: by network, workchain and number. */
export interface WalletIdV5R1 {
  /** -239 on mainnet, -3 on testnet. */
  networkGlobalId: number;
  context: WalletIdV5R1ClientContext | WalletIdV5R1CustomContext;
}

export interface WalletIdV5R1ClientContext {
  workchain: number;
  walletVersion: 'v5r1';
  /** 15 bits. */
  subwalletNumber: number;
}

/** 31 bits of anyone's own meaning. */
export type WalletIdV5R1CustomContext = number;

export function isWalletIdV5R1ClientContext(
  context: WalletIdV5R1ClientContext | WalletIdV5R1CustomContext,
): context is WalletIdV5R1ClientContext {
  return typeof context !== 'number';
}

/** The wallet id as the contract stores it: a signed 32-bit number. */
export function packWalletIdV5R1({ networkGlobalId, context }: WalletIdV5R1): number {
  const packed = beginCell();
  if (isWalletIdV5R1ClientContext(context)) {
    packed.storeBit(true).storeInt(context.workchain, 8).storeUint(0, 8).storeUint(context.subwalletNumber, 15);
  } else {
    packed.storeBit(false).storeUint(context, 31);
  }
  return packed.endCell().beginParse().loadInt(32) ^ networkGlobalId;
}

export const storeWalletIdV5R1 = (walletId: WalletIdV5R1) => (builder: Builder) => {
  builder.storeInt(packWalletIdV5R1(walletId), 32);
};

/** @param value - the stored number, or 4 bytes that hold it */
export function loadWalletIdV5R1(value: number | bigint | Uint8Array | Slice, networkGlobalId: number): WalletIdV5R1 {
  const field = beginCell()
    .storeInt(toInt32(value) ^ networkGlobalId, 32)
    .endCell()
    .beginParse();
  if (!field.loadBit()) return { networkGlobalId, context: field.loadUint(31) };

  const workchain = field.loadInt(8);
  const version = field.loadUint(8);
  if (version !== 0) throw new Error(`Can't deserialize walletId: unknown wallet version ${version}`);
  return { networkGlobalId, context: { walletVersion: 'v5r1', workchain, subwalletNumber: field.loadUint(15) } };
}

function toInt32(value: number | bigint | Uint8Array | Slice): number {
  if (value instanceof Slice) return value.loadInt(32);
  if (value instanceof Uint8Array) return new DataView(value.buffer, value.byteOffset, 4).getInt32(0);
  return Number(BigInt.asIntN(32, BigInt(value)));
}

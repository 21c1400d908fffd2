import { beginCell } from '@/ton/cell/Builder';
import { storeStateInit } from '@/ton/tlb/stateInit';
import type { WalletContract } from '@/ton/wallets/WalletContract';

/** A wallet's code and first data as web apps get them: a bag of cells in Base64. */
export const walletStateInitOf = ({ init }: Pick<WalletContract, 'init'>): string =>
  beginCell().storeWritable(storeStateInit(init)).endCell().toBase64();

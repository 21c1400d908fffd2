import type { AccountLiteInfo, StorageStat } from '../client/answers';

/** What a payment needs to know of the wallet that pays, all of it at one block. */
export interface WalletState {
  seqno: number;
  /** Nanotons. */
  balance: bigint;
  /** Sending all of it would take more along than `balance` says, such as extra currencies. */
  holdsMore: boolean;
  /** Logical time of its last transaction; 0 without one. */
  lastLt: bigint;
  storageStat: StorageStat | null;
}

export const walletState = (
  { balance, last, storageStat }: Omit<AccountLiteInfo['account'], 'state'>,
  seqno: number,
): WalletState => ({
  seqno,
  balance: BigInt(balance.coins),
  holdsMore: Object.values(balance.currencies).some((amount) => BigInt(amount) > 0n),
  lastLt: BigInt(last?.lt ?? 0),
  storageStat,
});

/** The wallet as its owner has seen it. What has come since stays there, for nobody has agreed to send it. */
export const asShown = (state: WalletState, balance: bigint): WalletState =>
  state.balance > balance ? { ...state, balance, holdsMore: true } : state;

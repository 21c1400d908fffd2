import { calculateSwapAmount, fromBnWithDecimals } from '@/core/money/amounts';
import { heldAmount, type JettonFull } from './hintsFull';
import { verifyJetton } from './known';

/** What lists of jettons are filtered by. */
export interface HintInfo {
  /** The owner's jetton wallet. */
  address: string;
  /** The master. */
  jettonAddress: string;
  /** What the balance is worth in US dollars, if that is known. */
  rate?: number;
  verified: boolean;
  isSCAM: boolean;
  /** Undefined while it isn't known. */
  balance: bigint | undefined;
  loaded: boolean;
}

export type HintFilter = 'verified' | 'scam' | 'balance' | 'hidden';

export function getHintFull({ balance, price, walletAddress, jetton }: JettonFull, isTestnet: boolean): HintInfo {
  const usd = price?.prices?.USD;
  return {
    address: walletAddress.address,
    jettonAddress: jetton.address,
    rate:
      usd === undefined || balance === null ? undefined : calculateHintRateNum(BigInt(balance), usd, jetton.decimals),
    ...verifyJetton({ ticker: jetton.symbol, name: jetton.name, master: jetton.address }, isTestnet),
    balance: heldAmount(balance),
    loaded: true,
  };
}

/** What a balance is worth at a price for one whole jetton. Undefined when that is nothing, or not known. */
export function calculateHintRateNum(balance: bigint, price: number, decimals: number): number | undefined {
  const value = calculateSwapAmount(balance, price, decimals);
  return value ? Number(fromBnWithDecimals(value, decimals)) : undefined;
}

/** Tells whether a list under these filters shows a jetton. `hidden` holds what the user has hidden, by master. */
export const filterHint =
  (filters: readonly HintFilter[], hidden: Readonly<Record<string, boolean>>) =>
  ({ loaded, verified, isSCAM, balance, jettonAddress }: HintInfo): boolean =>
    loaded &&
    !(filters.includes('verified') && !verified) &&
    !(filters.includes('scam') && isSCAM) &&
    !(filters.includes('balance') && balance === 0n) &&
    !(filters.includes('hidden') && Object.hasOwn(hidden, jettonAddress) && hidden[jettonAddress]);

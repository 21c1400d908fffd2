import { captureError } from '@/core/log';
import { isPrice, scalePrice } from '@/core/money/amounts';
import type { JettonFull } from '@/sync/jettons/hintsFull';
import { dollarsToTon, type SpecialJetton } from '@/sync/jettons/specialJetton';

/** What a wallet's savings are worth. Dollars are in billionths. */
export interface SavingsBalance {
  /** All of it in dollars. */
  totalBalance: bigint;
  /** The TON balance in dollars. */
  tonBalance: bigint;
  /** The savings jettons in dollars. */
  savingTotal: bigint;
  /** The dollar jetton, in its own base units. */
  specialBalance: bigint;
  /** The dollar jetton in nanotons. */
  specialToTon: bigint;
  /** The savings jettons in nanotons. */
  savingsToTon: bigint;
}

interface Holdings {
  /** The TON balance. */
  nanotons?: bigint;
  savings: readonly JettonFull[];
  special: Pick<SpecialJetton, 'balance' | 'decimals' | 'toTon'> | null;
  /** The price of one TON; 0 while it isn't known. */
  usd: number;
}

/** Sums are exact to 10^-18 of a dollar, and rounded once at the end. */
const PLACES = 18;
const round = (dollars: bigint) => (dollars + 10n ** 9n / 2n) / 10n ** 9n;

export function savingsBalance({ nanotons = 0n, savings, special, usd }: Holdings): SavingsBalance {
  const ton = (nanotons * scalePrice(usd, PLACES)) / 10n ** 9n;
  const jettons = savings.reduce((sum, hint) => sum + worthOf(hint), 0n);
  const { balance = 0n, decimals = 6, toTon = 0n } = special ?? {};
  const dollars = (balance * 10n ** BigInt(PLACES)) / 10n ** BigInt(decimals);
  return {
    totalBalance: round(ton + jettons + dollars),
    tonBalance: round(ton),
    savingTotal: round(jettons),
    specialBalance: balance,
    specialToTon: toTon,
    savingsToTon: dollarsToTon(jettons, PLACES, usd),
  };
}

/** Sums are made at each drawing, and a broken record stays for long. */
const reported = new Set<string>();

/** 0 for a jetton without a price. One that can't be read doesn't take the others down. */
function worthOf({ balance, price, jetton }: JettonFull): bigint {
  const usd = price?.prices?.USD;
  if (!usd) return 0n;
  try {
    if (!isPrice(usd)) throw new Error(`${jetton.address} can't cost ${usd} $`);
    return (BigInt(balance) * scalePrice(usd, PLACES)) / 10n ** BigInt(jetton.decimals);
  } catch (error) {
    if (!reported.has(jetton.address)) captureError(error, 'useSavingsBalance:calculateSavings');
    reported.add(jetton.address);
    return 0n;
  }
}

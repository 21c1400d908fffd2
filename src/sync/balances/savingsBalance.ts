import { captureError } from '@/core/log';
import { isPrice, scalePrice, sumOf } from '@/core/money/amounts';
import type { JettonFull } from '../jettons/hintsFull';
import { dollarsToTon, type SpecialJetton } from '../jettons/specialJetton';

/** What a wallet's savings are worth. Dollars are in billionths. Each sum is undefined until its parts and prices are known. */
export interface SavingsBalance {
  /** All of it in dollars. */
  totalBalance: bigint | undefined;
  /** The TON balance in dollars. */
  tonBalance: bigint | undefined;
  /** The savings jettons in dollars. */
  savingTotal: bigint | undefined;
  /** The dollar jetton, in its own base units. */
  specialBalance: bigint | undefined;
  /** The dollar jetton in nanotons. */
  specialToTon: bigint | undefined;
  /** The savings jettons in nanotons. */
  savingsToTon: bigint | undefined;
}

interface Holdings {
  /** The TON balance. */
  nanotons?: bigint;
  savings?: readonly JettonFull[];
  special: Pick<SpecialJetton, 'balance' | 'decimals' | 'toTon'> | null;
  /** The price of one TON; 0 while it isn't known. */
  usd: number;
}

/** Sums are exact to 10^-18 of a dollar, and rounded once at the end. */
const PLACES = 18;
const round = (dollars: bigint | undefined) => dollars && (dollars + 10n ** 9n / 2n) / 10n ** 9n;

export function savingsBalance({ nanotons, savings, special, usd }: Holdings): SavingsBalance {
  const ton = isPrice(usd) ? nanotons && (nanotons * scalePrice(usd, PLACES)) / 10n ** 9n : undefined;
  const jettons = savings && sumOf(savings.map(worthOf));
  const { balance, decimals = 6, toTon } = special ?? {};
  const dollars = balance && (balance * 10n ** BigInt(PLACES)) / 10n ** BigInt(decimals);
  return {
    totalBalance: round(sumOf([ton, jettons, dollars])),
    tonBalance: round(ton),
    savingTotal: round(jettons),
    specialBalance: balance,
    specialToTon: toTon,
    savingsToTon: dollarsToTon(jettons, PLACES, usd),
  };
}

/** Sums are made at each drawing, and a broken record stays for long. */
const reported = new Set<string>();

/** 0 for a jetton without a price. A price that can't be one doesn't take the others down. */
function worthOf({ balance, price, jetton }: JettonFull): bigint | undefined {
  const usd = price?.prices?.USD;
  if (!usd) return 0n;
  if (balance === null) return undefined;
  try {
    if (!isPrice(usd)) throw new Error(`${jetton.address} can't cost ${usd} $`);
    return (BigInt(balance) * scalePrice(usd, PLACES)) / 10n ** BigInt(jetton.decimals);
  } catch (error) {
    if (!reported.has(jetton.address)) captureError(error, 'useSavingsBalance:calculateSavings');
    reported.add(jetton.address);
    return 0n;
  }
}

import { useSelectedAccount } from '@/core/appState/appStateAtom';
import type { Address } from '@/ton/address';
import type { ExtraCurrency } from '@/ton/tlb/currency';
import { useExtraCurrencyHints } from './hints';
import type { ExtraCurrencyHints } from './hintsFull';

/** Both in base units. */
interface ExtraCurrencyAmount extends Pick<ExtraCurrencyHints[number], 'preview'> {
  /** What the transfer carries. */
  amount: bigint;
  /** What the owner holds. */
  balance: bigint;
}

/** By id of the currency. */
export type ExtraCurrencyMap = Readonly<Record<number, ExtraCurrencyAmount>>;

/**
 * The extra currencies of a transfer that the owner, by default the selected account, has hints for. Undefined until
 * those are known.
 */
export function useExtraCurrencyMap(
  extraCurrency: ExtraCurrency | null | undefined,
  owner?: Address | string,
): ExtraCurrencyMap | undefined {
  const selected = useSelectedAccount();
  const { data } = useExtraCurrencyHints(owner ?? selected?.address);
  return data && join(extraCurrency ?? {}, data);
}

function join(carried: ExtraCurrency, hints: ExtraCurrencyHints): ExtraCurrencyMap | undefined {
  const map: Record<number, ExtraCurrencyAmount> = {};
  for (const { preview, amount: balance } of hints) {
    const amount = carried[preview.id];
    if (amount === undefined) continue;
    if (balance === null) return undefined;
    map[preview.id] = { preview, amount, balance: BigInt(balance) };
  }
  return map;
}

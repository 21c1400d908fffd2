import { filterHint, getHintFull, type HintFilter } from '@/sync/jettons/hintFilter';
import type { ExtraCurrencyHints, JettonFull } from '@/sync/jettons/hintsFull';

export type ListedToken =
  { type: 'extra'; currency: ExtraCurrencyHints[number] } | { type: 'jetton'; hint: JettonFull };

interface Holdings {
  currencies: Readonly<ExtraCurrencyHints>;
  hints: readonly JettonFull[];
  /** By master. */
  isHidden: (master: string) => boolean;
  isTestnet: boolean;
}

/** `filter` names the kinds that are left out. Extra currencies stand first, and pass every filter. */
export function listedTokens(holdings: Holdings, filter: readonly HintFilter[]): ListedToken[] {
  const { currencies, hints, isHidden, isTestnet } = holdings;
  const hidden = Object.fromEntries(hints.map(({ jetton }) => [jetton.address, isHidden(jetton.address)]));
  const passes = filterHint(filter, hidden);
  const shown = filter.length ? hints.filter((hint) => passes(getHintFull(hint, isTestnet))) : hints;
  return [
    ...currencies.map((currency) => ({ type: 'extra', currency }) as const),
    ...shown.map((hint) => ({ type: 'jetton', hint }) as const),
  ];
}

/** Takes the key out, or puts it last. */
export const switched = (filter: readonly HintFilter[], key: HintFilter): HintFilter[] =>
  filter.includes(key) ? filter.filter((other) => other !== key) : [...filter, key];

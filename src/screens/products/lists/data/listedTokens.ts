import { filterHint, getHintFull, type HintFilter } from '@/sync/jettons/hintFilter';
import type { ExtraCurrencyHints, JettonFull } from '@/sync/jettons/hintsFull';
import { judge, type KnownJettons } from '@/sync/jettons/known';

export type ListedToken =
  { type: 'extra'; currency: ExtraCurrencyHints[number] } | { type: 'jetton'; hint: JettonFull };

interface Holdings {
  currencies: Readonly<ExtraCurrencyHints>;
  hints: readonly JettonFull[];
  /** By master. */
  isHidden: (master: string) => boolean;
  /** As the rows know them. */
  known: KnownJettons;
  isTestnet: boolean;
}

/** `filter` names the kinds that are left out. Extra currencies stand first, and pass every filter. */
export function listedTokens(holdings: Holdings, filter: readonly HintFilter[]): ListedToken[] {
  const { currencies, hints, isHidden, known, isTestnet } = holdings;
  const hidden = Object.fromEntries(hints.map(({ jetton }) => [jetton.address, isHidden(jetton.address)]));
  const passes = filterHint(filter, hidden);
  const summaryOf = (hint: JettonFull) => ({
    ...getHintFull(hint, isTestnet),
    ...judge({ ticker: hint.jetton.symbol, name: hint.jetton.name, master: hint.jetton.address }, known),
  });
  const shown = filter.length ? hints.filter((hint) => passes(summaryOf(hint))) : hints;
  return [
    ...currencies.map((currency) => ({ type: 'extra', currency }) as const),
    ...shown.map((hint) => ({ type: 'jetton', hint }) as const),
  ];
}

/** Takes the key out, or puts it last. */
export const switched = (filter: readonly HintFilter[], key: HintFilter): HintFilter[] =>
  filter.includes(key) ? filter.filter((other) => other !== key) : [...filter, key];

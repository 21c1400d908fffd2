import { useQuery } from '@tanstack/react-query';
import { useNetwork } from '@/core/network';
import type { Address } from '@/ton/address';
import { hintsFullQuery } from './hints';
import { type JettonFull, UNREADABLE } from './hintsFull';
import { getSpecialJetton, useSavingsMasters } from './known';

export type SavingsJetton = JettonFull & { description: string };

export interface DisplayableJettons {
  /** Those that stand for savings. */
  savings: SavingsJetton[];
  /** False until the list has been read, and while the entry of one of them can't be. */
  hasAllSavings: boolean;
  /** All others but the dollar jetton, which has a row of its own. */
  jettonsList: JettonFull[];
}

const none: DisplayableJettons = { savings: [], hasAllSavings: false, jettonsList: [] };

/** An owner's jettons as home lists them. An entry stays the same object until something in it changes. */
export function useDisplayableJettons(owner: Address | string | null | undefined): DisplayableJettons {
  const network = useNetwork();
  const savingsMasters = useSavingsMasters();
  const special = getSpecialJetton(network.isTestnet);
  const { data } = useQuery({
    ...hintsFullQuery(owner ?? '', network),
    select: ({ hints, addressesIndex }): DisplayableJettons => ({
      savings: hints.flatMap((hint) => {
        const known = savingsMasters.get(hint.jetton.address);
        return known ? { ...hint, description: known.description } : [];
      }),
      hasAllSavings: [...savingsMasters.keys()].every((master) => addressesIndex[master] !== UNREADABLE),
      jettonsList: hints.filter(({ jetton }) => jetton.address !== special && !savingsMasters.has(jetton.address)),
    }),
  });
  return data ?? none;
}

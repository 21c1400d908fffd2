import { useAtom } from 'jotai';
import { z } from 'zod';
import { type PersistedAtom, persistedAtom } from '@/core/stores/persistedAtom';
import { storagePersistence } from '@/core/stores/storage';
import { useNuvelaAccounts } from '@/sync/card/useNuvelaAccounts';
import type { Address } from '@/ton/address';

// One list of ids for all wallets of the device.
const hiddenCardsState = persistedAtom(storagePersistence, 'hiddenCards', z.array(z.string()), []);
const hiddenPrepaidCardsState = persistedAtom(storagePersistence, 'hiddenPrepaidCards', z.array(z.string()), []);

type Hidden = [ids: string[], mark: (id: string, hide: boolean) => void];

function useHidden(state: PersistedAtom<string[]>, records: readonly { id: string }[] | undefined): Hidden {
  const [ids, setIds] = useAtom(state);
  const mark = (id: string, hide: boolean) =>
    setIds((latest) => [...new Set(hide ? [...latest, id] : latest.filter((other) => other !== id))]);
  return [ids.filter((id) => records?.some((record) => record.id === id)), mark];
}

/** Those of a wallet's accounts that the user has taken off home. */
export const useNuvelaHiddenAccounts = (owner: Address | undefined): Hidden =>
  useHidden(hiddenCardsState, useNuvelaAccounts(owner)?.accounts);

/** The same of its prepaid cards. */
export const useNuvelaHiddenPrepaidCards = (owner: Address | undefined): Hidden =>
  useHidden(hiddenPrepaidCardsState, useNuvelaAccounts(owner)?.prepaidCards);

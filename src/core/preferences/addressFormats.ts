import { useAtom } from 'jotai';
import { z } from 'zod';
import type { Address } from '@/ton/address';
import { type Network, useNetwork } from '../network';
import { tolerantRecord } from '../service/schemas';
import { persistedAtom } from '../stores/persistedAtom';
import { rootStore } from '../stores/rootStore';
import { readJson, sharedStoragePersistence, storage } from '../stores/storage';

const KEY = 'addressFormatsHistory';

const recordSchema = tolerantRecord(z.object({ lastUsedBounceableFormat: z.boolean() }));
/** By friendly address. */
export type AddressFormats = z.infer<typeof recordSchema>;

/** Whether the user's own address is shown in bounceable form. */
export const bounceableWalletFormatAtom = persistedAtom(storage, 'bounceableWalletFormat', 'boolean', true);

export const useBounceableWalletFormat = () => useAtom(bounceableWalletFormatAtom);

/** Whether an address of the user's own is shown in bounceable form. A device shows its own in the other one alone. */
export const useOwnBounceable = (isLedger?: boolean): boolean => useBounceableWalletFormat()[0] && !isLedger;

export const addressFormatsHistoryAtom = persistedAtom(sharedStoragePersistence, KEY, recordSchema, {});

/** The form in which the user last used an address. */
export function useAddressFormatsHistory() {
  const { isTestnet } = useNetwork();
  const [history, setHistory] = useAtom(addressFormatsHistoryAtom);
  const keyOf = (address: Address) => address.toString({ testOnly: isTestnet });
  return {
    saveAddressFormat: (address: Address, lastUsedBounceableFormat: boolean) => {
      const key = keyOf(address);
      setHistory((latest) => ({ ...latest, [key]: { lastUsedBounceableFormat } }));
    },
    getAddressFormat: (address?: Address) => (address ? history[keyOf(address)]?.lastUsedBounceableFormat : undefined),
  };
}

/** For code outside screens. Undefined for an address that the user never entered. */
export const lastAddressForm = (address: Address, { isTestnet }: Network): boolean | undefined =>
  readJson(sharedStoragePersistence, KEY, recordSchema)?.[address.toString({ testOnly: isTestnet })]
    ?.lastUsedBounceableFormat;

export const setAddressFormatsHistory = (record: AddressFormats): void =>
  rootStore().set(addressFormatsHistoryAtom, record);

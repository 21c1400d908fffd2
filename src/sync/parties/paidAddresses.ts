import { z } from 'zod';
import type { LeavingWallet } from '@/core/appState/leavingWallet';
import { tolerantList } from '@/core/service/schemas';
import { persistedAtom } from '@/core/stores/persistedAtom';
import { rootStore } from '@/core/stores/rootStore';
import { sharedStoragePersistence } from '@/core/stores/storage';

/** Later payments push out the oldest. */
const MOST_PAID = 1000;

/**
 * Whom this device has paid on either chain, the latest last: on TON in the network's friendly form. A history only knows that
 * as far as it is loaded, and whoever wants to hide a payment fills it with small ones.
 */
export const paidAddressesAtom = persistedAtom(sharedStoragePersistence, 'paidAddresses', tolerantList(z.string()), []);

const without = (addresses: readonly string[]) =>
  rootStore()
    .get(paidAddressesAtom)
    .filter((address) => !addresses.includes(address));

/**
 * Call it for every payment that is posted, whatever becomes of it, with those whom the user has chosen. Without impostors:
 * all who stand here count as known.
 */
export const rememberPaid = (addresses: readonly string[]): void =>
  rootStore().set(paidAddressesAtom, [...without(addresses), ...new Set(addresses)].slice(-MOST_PAID));

/**
 * Nothing here says which wallet has paid. So all but its own addresses stay when one goes, and protect the others. The last
 * takes them with it.
 */
export const forgetPaid = ({ names, isLast }: Pick<LeavingWallet, 'names' | 'isLast'>): void =>
  rootStore().set(paidAddressesAtom, isLast ? null : without(names));

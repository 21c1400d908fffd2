import { z } from 'zod';
import type { LeavingWallet } from '@/core/appState/leavingWallet';
import { tolerantList } from '@/core/service/schemas';
import { persistedAtom } from '@/core/stores/persistedAtom';
import { rootStore } from '@/core/stores/rootStore';
import { sharedStoragePersistence } from '@/core/stores/storage';
import { getTimeSec } from '../blocks/chainClock';

/** Later payments push out the oldest. */
const MOST_PAID = 1000;

const paymentSchema = z.object({ key: z.string(), time: z.number() });
/** Whoever was paid, on TON in the network's friendly form, and the time in Unix seconds. */
export type Payment = z.infer<typeof paymentSchema>;

/**
 * The first payment of this device to each whom it has paid, on either chain. Whoever was paid last stands last. A history only
 * knows that as far as it is loaded, and whoever wants to hide a payment fills it with small ones.
 */
export const paidAddressesAtom = persistedAtom(
  sharedStoragePersistence,
  'paidAddresses',
  tolerantList(paymentSchema),
  [],
);

const without = (addresses: readonly string[]) =>
  rootStore()
    .get(paidAddressesAtom)
    .filter(({ key }) => !addresses.includes(key));

/**
 * Call it for every payment that is posted, whatever becomes of it, with those whom the user has chosen. Without impostors:
 * all who stand here count as known.
 */
export function rememberPaid(addresses: readonly string[]): void {
  const known = rootStore().get(paidAddressesAtom);
  const time = getTimeSec();
  const paid = [...new Set(addresses)].map((key) => known.find((one) => one.key === key) ?? { key, time });
  rootStore().set(paidAddressesAtom, [...without(addresses), ...paid].slice(-MOST_PAID));
}

/**
 * Nothing here says which wallet has paid. So all but its own addresses stay when one goes, and protect the others. The last
 * takes them with it.
 */
export const forgetPaid = ({ names, isLast }: Pick<LeavingWallet, 'names' | 'isLast'>): void =>
  rootStore().set(paidAddressesAtom, isLast ? null : without(names));

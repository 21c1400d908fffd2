/*
 * Collects in one object what decides between the banners and the card offer for an address.
 */
import { useNetwork } from '@/core/network';
import { useIsNuvelaInvited } from '@/sync/card/useIsNuvelaInvited';
import { useNuvelaAccounts } from '@/sync/card/useNuvelaAccounts';
import type { Address } from '@/ton/address';

/** What `homeOffers` and `settingsOffers` go by. */
export function useOfferFacts(address: Address, isLedger?: boolean) {
  const invite = useIsNuvelaInvited(address, useNetwork().isTestnet);
  // Accounts that aren't known yet count as none, just like an empty list.
  const hasCardAccounts = !!useNuvelaAccounts(address)?.accounts.length;
  return { invite, hasCardAccounts, isLedger };
}

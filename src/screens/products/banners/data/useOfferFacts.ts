/*
 * Gathers what is known about one address for choosing its offers.
 */
import { useNetwork } from '@/core/network';
import type { Address } from '@/ton/address';
import { useIsNuvelaInvited } from '../../../card/data/useIsNuvelaInvited';
import { useNuvelaAccounts } from '../../../card/data/useNuvelaAccounts';

/** What `homeOffers` and `settingsOffers` go by. */
export function useOfferFacts(address: Address, isLedger?: boolean) {
  const invite = useIsNuvelaInvited(address, useNetwork().isTestnet);
  // Also false while there is no data yet, so "none" and "not known" look the same.
  const hasCardAccounts = !!useNuvelaAccounts(address)?.accounts.length;
  return { invite, hasCardAccounts, isLedger };
}

import type { NuvelaAppParams } from '@/navigation/params/card';
import type { Address } from '@/ton/address';
import { type CardPageOptions, useOpenCardPage } from '../../card/data/openCardPage';
import { useReadiness } from '../../card/data/readiness';

/** Opens a banner's page of the card service, or the landing for a wallet that has still to enrol. */
export function useOpenOffer(address: Address | undefined, isLedger?: boolean) {
  const open = useOpenCardPage(isLedger);
  const isReady = useReadiness(address).forActions;
  return (target: NuvelaAppParams, options?: Partial<CardPageOptions>) => open(target, { isReady, ...options });
}

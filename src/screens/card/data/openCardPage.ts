import { useNetwork } from '@/core/network';
import type { NuvelaAppParams, NuvelaLandingParams } from '@/navigation/params/card';
import { type TypedNavigation, useTypedNavigation } from '@/navigation/typedNavigation';
import { type LedgerTransport, useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { nuvelaUrl } from '@/sync/card/nuvelaUrl';

export interface CardPageOpener {
  navigation: TypedNavigation;
  isTestnet: boolean;
  isLedger?: boolean;
  /** Of a hardware account. Without it the landing opens anyway, and asks for the device when it needs it. */
  transport?: Pick<LedgerTransport, 'ledgerConnection' | 'tonTransport' | 'onShowLedgerConnectionError'>;
}

/** `onEnrollType` is the target itself unless it is given. */
export interface CardPageOptions extends Partial<Omit<NuvelaLandingParams, 'endpoint'>> {
  /** Whether the wallet is enrolled. Callers differ in what a status that hasn't arrived yet means. */
  isReady: boolean;
}

/** Opens a page of the card service's web app, or the landing that leads there. Both wait for the app lock. */
export function openCardPage(
  { navigation, isTestnet, isLedger, transport }: CardPageOpener,
  target: NuvelaAppParams,
  { isReady, onEnrollType = target, ...ids }: CardPageOptions,
): void {
  const lacksDevice = isLedger && transport && !(transport.ledgerConnection && transport.tonTransport);
  if (isReady) navigation.navigateNuvela(target, isTestnet, isLedger);
  else if (lacksDevice) transport.onShowLedgerConnectionError();
  else navigation.navigateNuvelaLanding({ endpoint: nuvelaUrl(isTestnet), onEnrollType, isLedger, ...ids }, isTestnet);
}

/** `openCardPage` for the calling screen. */
export function useOpenCardPage(isLedger?: boolean): (target: NuvelaAppParams, options: CardPageOptions) => void {
  const navigation = useTypedNavigation();
  const { isTestnet } = useNetwork();
  const transport = useLedgerTransport();
  return (target, options) => openCardPage({ navigation, isTestnet, isLedger, transport }, target, options);
}

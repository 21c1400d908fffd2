import { AppsFlyerEvent, RegistrationMethod, trackAppsFlyerEvent } from '@/core/analytics/attribution';
import { MixpanelEvent } from '@/core/analytics/events';
import { MaestraEvent, trackMaestraEvent } from '@/core/analytics/marketing';
import { trackEvent } from '@/core/analytics/mixpanel';
import { getBackup } from '@/core/appState/appState';
import { markAddressSecured } from '@/core/appState/backupMarks';

interface Setup {
  /** The phrase came from the user; else it was made here. */
  isImport: boolean;
  /** There were other wallets before. */
  additionalWallet: boolean;
  isTestnet: boolean;
}

/** Reports the wallet that was added last, now that its set-up is done. */
export function finishSetup({ isImport, additionalWallet, isTestnet }: Setup): void {
  const { address } = getBackup();
  markAddressSecured(address);

  const event = isImport ? MixpanelEvent.WalletSeedImported : MixpanelEvent.WalletNewSeedCreated;
  trackEvent(event, { isTestnet, additionalWallet }, isTestnet, true);
  if (isImport && !isTestnet) trackMaestraEvent(MaestraEvent.WalletSeedImported, { walletID: address.toString() });
  if (!additionalWallet) {
    const method = isImport ? RegistrationMethod.Import : RegistrationMethod.Create;
    trackAppsFlyerEvent(AppsFlyerEvent.CompletedRegistration, { method });
  }
}

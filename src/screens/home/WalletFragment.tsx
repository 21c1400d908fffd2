/*
 * Shows home for the selected account and reports its address to analytics. The skeleton stands in
 * both while there is no account and while something below suspends, so the two waits look alike.
 * The Solana address is derived here from the public key and handed to the card's side and to the
 * blocks beneath it.
 */
import { Suspense, useEffect } from 'react';
import { mixpanelAddReferrer, mixpanelIdentify } from '@/core/analytics/mixpanel';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { getCampaignId } from '@/core/links/campaign';
import { captureError, errorText } from '@/core/log';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { fragment } from '@/navigation/fragment';
import { useKeepHistory } from '@/sync/history/useHistory';
import { useStatusBarOnFocus } from '@/ui/components/useStatusBarOnFocus';
import { showAlert } from '@/ui/feedback/showAlert';
import { ProductsComponent } from './components/ProductsComponent';
import { WalletComponent } from './components/WalletComponent';
import { WalletSkeleton } from './components/WalletSkeleton';

/** The first tab: the selected wallet. */
export const WalletFragment = fragment(Wallet);

function Wallet() {
  const account = useSelectedAccount();
  const { isTestnet } = useNetwork();
  useStatusBarOnFocus('light');
  useKeepHistory();

  const address = account?.addressString;
  // Depends on the address string, not on the account object: a new object for the same wallet
  // reports nothing, a switch of wallet or network does.
  useEffect(() => {
    if (address) identify(address, isTestnet);
  }, [address, isTestnet]);

  // Has to stay below the hooks, whose number must not change when an account appears.
  if (!account) return <WalletSkeleton />;
  const solanaAddress = solanaAddressFromPublicKey(account.publicKey);
  return (
    <Suspense fallback={<WalletSkeleton />}>
      <WalletComponent address={account.address} publicKey={account.publicKey} solanaAddress={solanaAddress}>
        <ProductsComponent selected={{ ...account, solanaAddress }} />
      </WalletComponent>
    </Suspense>
  );
}

/** Tells analytics whose events follow. Nobody waits for it. */
function identify(address: string, isTestnet: boolean): void {
  // Swallows the rejections of both calls, so the catch below sees only what is thrown
  // synchronously.
  const ignore = () => {};
  try {
    const campaignId = getCampaignId();
    if (campaignId) mixpanelAddReferrer(campaignId).catch(ignore);
    mixpanelIdentify(address, isTestnet).catch(ignore);
  } catch (error) {
    captureError(error, 'WalletFragment:identify');
    showAlert(t('common.error'), errorText(error));
  }
}

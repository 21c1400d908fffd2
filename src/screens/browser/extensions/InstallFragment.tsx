import type { WalletAccount } from '@/core/appState/appState';
import { fragment, useParams } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useAppData } from '@/sync/apps/useAppData';
import { DappAuthComponent } from '../../tonconnect/components/DappAuthComponent';
import { admitApp, installExtension } from './data/installExtension';
import { useConsent } from './data/useConsent';

/** Asks whether a web app may run inside the wallet. With a callback it only tells the answer, and installs nothing. */
export const InstallFragment = fragment(InstallScreen);

function InstallScreen() {
  const { url, title, image, callback } = useParams<'Install'>();
  const { goBack } = useTypedNavigation();
  const { isTestnet, leaving, openKeys, leave, sayFailure } = useConsent();
  const app = useAppData(url);

  const approve = async (account: WalletAccount) => {
    const consent = { account, isTestnet, openKeys: () => openKeys(account) };
    if (callback) {
      const hasKey = await admitApp(url, consent);
      if (leaving().aborted) return;
      leave(account);
      callback(hasKey);
    } else if (await installExtension({ url, title, image: image?.url }, consent)) leave(account, url);
  };

  return (
    <DappAuthComponent
      // It names the host that gets the key, whatever address the catalogue has for the app.
      state={{ connector: 'quillon-x', type: 'initing', url, app: app && { ...app, url } }}
      onApprove={(account) => approve(account).catch(sayFailure)}
      onCancel={goBack}
      single
    />
  );
}

import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { WalletAccount } from '@/core/appState/appState';
import { useLeavingSignal } from '@/core/lifecycle/useLeavingSignal';
import { captureError } from '@/core/log';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { closeWhenOnTop } from '@/navigation/closeWhenOnTop';
import { currentOwner } from '@/navigation/links/linkContext';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useKeysAuth } from '@/security/keys/KeysAuthProvider';
import type { Agreement } from '@/security/lock/agreement';
import { useToaster } from '@/ui/feedback/Toasts';

const ABOVE_BUTTONS = 88;

/** What the two consent screens of the older protocol do around an approval. Nothing moves once the screen has gone. */
export function useConsent() {
  const navigation = useTypedNavigation();
  const { isTestnet } = useNetwork();
  const auth = useKeysAuth();
  const toaster = useToaster();
  const leaving = useLeavingSignal();
  const { bottom } = useSafeAreaInsets();

  return {
    isTestnet,
    leaving,
    openKeys: (account: WalletAccount, agreement?: Agreement) =>
      auth.authenticate({ cancelable: true, selectedAccount: account, agreement }),

    /** Closes the screen, or puts an extension in its place. That runs for the wallet in use alone. */
    leave(account: WalletAccount, extensionUrl?: string): void {
      if (leaving().aborted) return;
      closeWhenOnTop(navigation.base, () => {
        const isInUse = currentOwner(false)?.equals(account.address);
        if (extensionUrl && isInUse) navigation.replace('App', { url: extensionUrl });
        else navigation.goBack();
      });
    },

    sayFailure(error: unknown): void {
      if (leaving().aborted) return;
      captureError(error, 'quillon-x:approve');
      const message = t('products.tonConnect.errors.unknown');
      toaster.show({ message, type: 'error', marginBottom: bottom + ABOVE_BUTTONS });
    },
  };
}

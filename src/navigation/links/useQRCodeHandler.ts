import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { SOLANA_SCHEME } from '@/core/links/linkForms';
import { resolveUrl } from '@/core/links/resolveUrl';
import { captureError } from '@/core/log';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { isSolanaAddress } from '@/solana/address';
import { useToaster } from '@/ui/feedback/Toasts';
import type { ToastProps } from '@/ui/feedback/toastStack';
import { useTypedNavigation } from '../typedNavigation';
import { type EnteredTransfer, scannedTransfer } from './scannedTransfer';
import { useLinkNavigator } from './useLinkNavigator';
import { whyVoid } from './whyVoid';

/** In "simple-transfer" mode the send screen scans, and says what the user has entered so far. */
type Handler = (
  text: string,
  mode?: 'default' | 'simple-transfer',
  scan?: { simpleTransferData: EnteredTransfer },
) => void;

/** Opens what a scanned text links to. Goes into the scanner's parameters. */
export function useQRCodeHandler({ toastProps }: { toastProps?: Partial<ToastProps> } = {}): Handler {
  const network = useNetwork();
  const navigation = useTypedNavigation();
  const toaster = useToaster();
  const isLedger = useScreenAccount()?.isLedger ?? false;
  const openLink = useLinkNavigator(network.isTestnet, toastProps, 'qr', isLedger);

  const refuse = (message: string) => toaster.show({ ...toastProps, message, type: 'error' });

  const handle: Handler = (text, mode = 'default', scan) => {
    // Exchanges print a Solana address without the scheme. A hardware wallet has no use for one.
    const isBareSolana = !isLedger && isSolanaAddress(text);
    // Nobody returns to the app of a scanned code: it runs elsewhere.
    const link = resolveUrl(isBareSolana ? `${SOLANA_SCHEME}:${text}` : text, network.isTestnet, () => {});
    if (!link || link.type === 'error') return refuse(t('qr.nothingToOpen'));
    if (mode === 'default') return void openLink(link, { link: text });
    if (!scan || (link.type !== 'transaction' && link.type !== 'jetton-transaction')) {
      const isUnpayable = isLedger && link.type === 'solana-transfer';
      return refuse(t(isUnpayable ? 'hardwareWallet.errors.unsupportedAsset' : 'qr.scanOnHome'));
    }

    // Before the screen closes: it has to show the toast, and keeps what was typed.
    const reason = whyVoid(link);
    if (reason) return refuse(reason);
    if (link.payload) {
      // The screen stays as it is.
      if (isLedger && link.type === 'transaction') return refuse(t('hardwareWallet.errors.unpayableLink'));
      navigation.goBack();
      return void openLink(link, { link: text });
    }
    const params = scannedTransfer(link, scan.simpleTransferData, network);
    navigation.navigateSimpleTransfer(params, { ledger: isLedger, replace: true });
  };

  return (...scanned) => {
    try {
      handle(...scanned);
    } catch (error) {
      captureError(error, 'scanner:handler');
    }
  };
}

import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { resolveUrl } from '@/core/links/resolveUrl';
import { captureError } from '@/core/log';
import { useNetwork } from '@/core/network';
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

  const handle: Handler = (text, mode = 'default', scan) => {
    const link = resolveUrl(text, network.isTestnet);
    if (!link) return;
    if (mode === 'default') return void openLink(link);
    if (!scan || (link.type !== 'transaction' && link.type !== 'jetton-transaction')) return;

    // Before the screen closes: it has to show the toast, and keeps what was typed.
    const reason = whyVoid(link);
    if (reason) return toaster.show({ ...toastProps, message: reason, type: 'error' });
    if (link.payload) {
      // A hardware wallet doesn't take such a transfer, and the screen stays as it is.
      if (isLedger && link.type === 'transaction') return;
      navigation.goBack();
      return void openLink(link);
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

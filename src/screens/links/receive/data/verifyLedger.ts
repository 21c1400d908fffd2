/*
 * Compares the address that a Ledger reports with the one on the screen, and tells the user the
 * result by a toast or an alert. Without a usable connection it hands over to the transport's own
 * error display and asks the device nothing.
 */
import type { Network } from '@/core/network';
import { t } from '@/i18n/t';
import { hasStatus, LockedDeviceError, OtherDeviceError, REFUSED } from '@/ledger/errors';
import type { LedgerTransport } from '@/security/ledger/useLedgerTransport';
import { type Address, parseAddress } from '@/ton/address';
import { showAlert } from '@/ui/feedback/showAlert';
import { ToastDuration, type Toaster } from '@/ui/feedback/toastStack';

/** Has the device show its address, and tells whether it is the one on the screen. */
export async function verifyLedger(shown: Address, ledger: LedgerTransport, network: Network, toaster: Toaster) {
  if (!ledger.tonTransport || ledger.isReconnectLedger) return ledger.onShowLedgerConnectionError();
  try {
    const { address } = await ledger.verifySelectedAddress(network.isTestnet);
    // The parsed addresses are compared, not their texts. An answer that can't be parsed counts as
    // a mismatch.
    if (parseAddress(address)?.equals(shown)) {
      const message = t('hardwareWallet.verifyAddress.validAddressTitle');
      toaster.show({ message, type: 'success', duration: ToastDuration.SHORT });
    } else {
      showAlert(
        t('hardwareWallet.verifyAddress.invalidAddressTitle'),
        t('hardwareWallet.verifyAddress.invalidAddressMessage'),
      );
    }
  } catch (error) {
    // A refusal on the device ends quietly. A different device has its own handler, and other
    // errors get the alert below, with a hint to unlock if the device is locked.
    if (hasStatus(error, REFUSED)) return;
    if (error instanceof OtherDeviceError) return ledger.onOtherLedger(t('hardwareWallet.verifyAddress.failed'));
    const isLocked = error instanceof LockedDeviceError;
    showAlert(
      t('hardwareWallet.verifyAddress.failed'),
      t(isLocked ? 'hardwareWallet.unlockLedgerDescription' : 'hardwareWallet.verifyAddress.failedMessage'),
    );
  }
}

/*
 * Gives a screen one function of the same type for either kind of wallet, with account and network
 * bound to it at render. The software variant passes on a callback that opens the keys, so
 * authentication starts only when the enrolment calls for it. The hardware variant checks for a
 * connected device first and passes on a handler for device errors. `tryEnrolment` can take what
 * either returns.
 */
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { useLeavingSignal } from '@/core/lifecycle/useLeavingSignal';
import { useNetwork } from '@/core/network';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useKeysAuth } from '@/security/keys/KeysAuthProvider';
import type { AuthParams } from '@/security/keys/keysAuth';
import { handleLedgerSignError } from '@/security/ledger/handleLedgerSignError';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import type { Agreement } from '@/security/lock/agreement';
import { enrollLedger, type LedgerEnrolment } from './enrollLedger';
import { enrollWallet } from './enrollWallet';
import { failed, type InvitationIds, NuvelaEnrollErrorType, type NuvelaEnrollResult } from './enrolment';

/** The caller sees to it that only one runs at a time. */
export type Enroll = (agreement: Agreement, payload?: string) => Promise<NuvelaEnrollResult>;

type AuthStyle = Omit<AuthParams, 'selectedAccount'>;

/** Of the selected wallet. Rejects without one. */
export function useNuvelaEnroll({ authStyle, ...ids }: InvitationIds & { authStyle?: AuthStyle }): Enroll {
  const { isTestnet } = useNetwork();
  const account = useSelectedAccount();
  const auth = useKeysAuth();
  return async (agreement, payload) => {
    if (!account) throw new Error('No active addresses');
    // `authStyle` may override `cancelable`, but the account and the agreement come after it and
    // stand.
    const openKeys = () => auth.authenticate({ cancelable: true, ...authStyle, selectedAccount: account, agreement });
    return enrollWallet({ ...ids, account, isTestnet, payload, openKeys });
  };
}

/** Of the hardware-wallet account in use. */
export function useNuvelaLedgerEnroll(options: InvitationIds & Pick<LedgerEnrolment, 'setConfirming'>): Enroll {
  const { isTestnet } = useNetwork();
  const ledger = useLedgerTransport();
  const navigation = useTypedNavigation();
  const leaving = useLeavingSignal();
  return async (agreement) => {
    const { addr: account, tonTransport: device } = ledger;
    if (!account || !device) {
      // The screen closes and the connection error is shown here, so LedgerHandled keeps
      // `tryEnrolment` from adding an alert of its own.
      navigation.goBack();
      ledger.onShowLedgerConnectionError();
      return failed(NuvelaEnrollErrorType.LedgerHandled);
    }
    // Taken anew for this run, before the device is asked for anything.
    const signal = leaving();
    const onDeviceError = (error: unknown) => {
      // Once the user has left, a device error has no screen to be shown on.
      if (signal.aborted) return;
      void handleLedgerSignError({ error, navigation, signal, ledgerContext: ledger, type: 'proof', auth: true });
    };
    return enrollLedger({ ...options, agreement, account, device, isTestnet, onDeviceError });
  };
}

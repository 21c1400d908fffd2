/*
 * Ties the deletion of a wallet to a React screen: the hook hands out a status and a `start`,
 * while the steps themselves run in `deleteWallet`. For each attempt `start` takes a leaving
 * signal and a new agreement, and wraps the agreement in a host. Through that host the steps ask
 * about the recipient, get the keys and move the status on. When the attempt has ended, `start`
 * turns its end into a message, a navigation or nothing.
 */
import { useState } from 'react';
import type { WalletAccount } from '@/core/appState/appState';
import { realClock } from '@/core/calls/backoff';
import { useLeavingSignal } from '@/core/lifecycle/useLeavingSignal';
import { captureError } from '@/core/log';
import type { Network } from '@/core/network';
import { t } from '@/i18n/t';
import { closeWhenOnTop } from '@/navigation/closeWhenOnTop';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useKeysAuth } from '@/security/keys/KeysAuthProvider';
import { type Agreement, agree } from '@/security/lock/agreement';
import { forgetWallet, useScreens } from '@/security/removal/forgetWallet';
import { addressKey } from '@/sync/cache/addressKey';
import { demandedMemo, isOpenHere } from '@/sync/card/directDeposit';
import { tonClient } from '@/sync/chain/clients';
import { useIsImpostor } from '@/sync/history/useIsImpostor';
import { useKnownWallets } from '@/sync/parties/knownWallets';
import { useOwnNuvelaAccounts } from '@/sync/parties/ownNuvelaAccounts';
import { openTransfers } from '@/sync/transfers/openTransfers';
import { confirmAlert } from '@/ui/feedback/confirmAlert';
import { showAlert } from '@/ui/feedback/showAlert';
import { announceOutcome, announceRefusedSigning } from '../../../transfer/data/announceOutcome';
import { type DeletionHost, deleteWallet } from './deleteWallet';

/** It looks for what would be left behind; the coins are on their way; the wallet is empty. */
export type DeletionStatus = 'looking' | 'sweeping' | 'deleted';

/** The deletion of one wallet from a screen, which the user may leave at any time. `start` ends with the attempt. */
export function useDeletion(account: WalletAccount, network: Network) {
  const { base } = useTypedNavigation();
  const { authenticate } = useKeysAuth();
  const screens = useScreens();
  const knownWallets = useKnownWallets(network.isTestnet);
  const isImpostor = useIsImpostor();
  const ownNuvelaAccounts = useOwnNuvelaAccounts();
  const [status, setStatus] = useState<DeletionStatus>();
  const leavingSignal = useLeavingSignal();

  const hostFor = (agreement: Agreement): DeletionHost => ({
    openTransfers,
    client: tonClient,
    clock: realClock,
    // A recipient that isn't one of the own accounts passes. One that is must pass `isOpenHere`
    // and have the ticker TON, so an own account in another currency gives false.
    takesCoins(recipient) {
      const own = ownNuvelaAccounts.get(addressKey(recipient, network));
      return !own || (isOpenHere(own, network) && own.cryptoCurrency?.ticker === 'TON');
    },
    // Either source is enough: `requireMemo` of a known wallet, or a memo that `demandedMemo`
    // finds for an own account. A recipient in neither list gives false.
    needsMemo(recipient) {
      const key = addressKey(recipient, network);
      const own = ownNuvelaAccounts.get(key);
      return !!knownWallets.get(key)?.requireMemo || (!!own && !!demandedMemo(own));
    },
    isImpostor: (recipient) => isImpostor(addressKey(recipient, network)),
    confirm: confirmAlert,
    // An agreement that is over raises here, before the user is asked. A refusal or failure of the
    // asking itself becomes null, so the status moves to 'sweeping' only with keys in hand.
    async authenticate() {
      agreement.throwIfOver();
      const keys = await authenticate({ selectedAccount: account, cancelable: true, agreement }).catch(() => null);
      if (keys) setStatus('sweeping');
      return keys?.keyPair ?? null;
    },
    onCompleted: () => setStatus('deleted'),
    forgetWallet: (address) => forgetWallet(address, screens),
  });

  const start = async (recipient: string) => {
    const signal = leavingSignal();
    const agreement = agree();
    setStatus('looking');
    // An error leaves `end` undefined, so the code below just clears the status. It is logged and
    // shown only if the user is still here and `announceRefusedSigning` hasn't dealt with it.
    const end = await deleteWallet({ account, network, recipient, signal }, hostFor(agreement)).catch((error) => {
      if (signal.aborted || announceRefusedSigning(error)) return;
      captureError(error, 'deleteWallet');
      showAlert(t('deleteAccount.error.unread'));
    });
    // The status isn't cleared here, so the 'deleted' that `onCompleted` sets stays.
    if (end?.type === 'deleted') return;
    setStatus(undefined);
    if (end?.type === 'unswept') announceOutcome(end.outcome, end.transfer);
    else if (end?.type === 'stopped') showAlert(end.title, end.message);
    // Whose yes has run out may say it again.
    else if (end?.type === 'notAuthenticated' && agreement.holds() && !signal.aborted) closeWhenOnTop(base);
  };
  return { status, start };
}

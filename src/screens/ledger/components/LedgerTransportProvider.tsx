/*
 * Gives the screens one object that holds the live state of the device connection, the stored
 * Ledger accounts and the actions on both. The connection lives outside React and is observed,
 * while the accounts come from the jotai store. Choosing an account writes to the store and then
 * completes the search. Logging out removes the account first and ends the connection when no
 * listed account is left.
 */
import { useAtomValue, useStore } from 'jotai';
import { type ReactNode, useEffect, useState } from 'react';
import { ledgerAccountAtom, listedLedgerWalletsAtom } from '@/core/appState/ledgerWallets';
import { realClock } from '@/core/calls/backoff';
import { useWalletSettings } from '@/core/preferences/walletSettings';
import { t } from '@/i18n/t';
import { useDefaultWalletName } from '@/i18n/useWalletName';
import { pathFromAccountNumber } from '@/ledger/path';
import { typedNavigate } from '@/navigation/navigate';
import { navigationRef } from '@/navigation/navigationRef';
import { isIos } from '@/platform/os';
import { createConnection } from '@/security/ledger/createConnection';
import { forgetLedgerAccounts, selectLedgerAccount } from '@/security/ledger/selection';
import { type LedgerTransport, TransportContext } from '@/security/ledger/useLedgerTransport';
import { Address } from '@/ton/address';
import { useObservable } from '@/ui/feedback/observable';
import { showAlert } from '@/ui/feedback/showAlert';
import { bluetoothUser } from '../data/bluetoothUser';
import { ledgerPort } from '../data/ledgerPort';

/** Joins the connection to a device and the stored accounts. Screens have no other way to either. */
export function LedgerTransportProvider({ children }: { children: ReactNode }) {
  const store = useStore();
  // Made in the initializer of the state, so that renders share one connection.
  const [connection] = useState(() => createConnection({ port: ledgerPort, clock: realClock, user: bluetoothUser }));
  // The effect returns reset as its clean-up, which closes the link when the provider unmounts.
  useEffect(() => connection.reset, [connection]);

  const live = useObservable(connection.state);
  const wallets = useAtomValue(listedLedgerWalletsAtom);
  const addr = useAtomValue(ledgerAccountAtom);
  const address = addr && Address.parse(addr.address);
  const [{ name }] = useWalletSettings(address);
  const defaultNameOf = useDefaultWalletName();
  // An empty name also gives way to the default one, hence || and not ??.
  const ledgerName = name || defaultNameOf(address);

  function askToLogOut(onDone?: () => void): void {
    const logOut = () => {
      // Forgets before it counts. With two accounts listed one remains and the device stays
      // connected; with one listed the count is 0 and the connection ends.
      store.set(forgetLedgerAccounts, addr ? [addr] : []);
      onDone?.();
      // Read from the store, because the list of this render still holds the account that has just
      // been forgotten.
      if (store.get(listedLedgerWalletsAtom).length === 0) connection.reset();
    };
    showAlert(t('logout.title', { name: ledgerName }), undefined, [
      { text: t('common.cancel'), style: 'cancel' },
      { text: t('common.logout'), style: 'destructive', onPress: logOut },
    ]);
  }

  /** The device screens lead back to where the user is now. */
  function offerToConnect(title: string, message: string, onCancel?: () => void): void {
    // The old connection ends before the question, so it is gone even if the user cancels.
    connection.reset();
    // Reads the account when the button is pressed. The screens that open take a selected address
    // as a sign to return instead of offering accounts.
    const connect = () =>
      typedNavigate(navigationRef, isIos ? 'LedgerDeviceSelection' : 'Ledger', {
        selectedAddress: store.get(ledgerAccountAtom),
      });
    showAlert(title, message, [
      { text: t('hardwareWallet.actions.connect'), onPress: connect },
      { text: t('common.cancel'), style: 'cancel', onPress: onCancel },
    ]);
  }

  const transport: LedgerTransport = {
    ...live,
    addr,
    wallets,
    ledgerName,
    setLedgerConnection: connection.setLedgerConnection,
    startHIDSearch: connection.startHIDSearch,
    startBleSearch: connection.startBleSearch,

    setAddr: (account) => {
      // Without an account nothing changes: the selection can't be cleared this way.
      if (!account) return;
      // If storing throws, the search isn't completed and the caller gets the error.
      store.set(selectLedgerAccount, account);
      connection.completeSearch();
    },

    reset: (options) => {
      if (options?.isLogout) return askToLogOut(options.onLogoutCallback);
      connection.reset();
    },

    onShowLedgerConnectionError: (onCancel) =>
      offerToConnect(
        t('transfer.error.ledgerErrorConnectionTitle'),
        t('transfer.error.ledgerErrorConnectionMessage'),
        onCancel,
      ),
    // In "Ledger 2" the space before the 2 becomes a no-break one. A name that doesn't end in a
    // space and digits stays as it is.
    onOtherLedger: (title) => {
      // A number that stood at the beginning of a line would read as that of a step.
      const name = ledgerName.replace(/ (?=\d+$)/, '\u00a0');
      offerToConnect(title, t('hardwareWallet.errors.otherDevice', { name }));
    },

    verifySelectedAddress: async (testOnly) => {
      // Takes the client that is connected at the call, not the one of the last render.
      const client = connection.state.get().tonTransport;
      // The method is async, so callers get this as a rejected promise.
      if (!addr || !client) throw new Error('No address or transport');
      const { acc, publicKey } = addr;
      return client.validateAddress({ path: pathFromAccountNumber(acc, testOnly), publicKey }, testOnly);
    },
  };
  return <TransportContext value={transport}>{children}</TransportContext>;
}

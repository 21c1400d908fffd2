/*
 * Searches for devices while it is in front, lists them and opens a link to the one that is
 * picked. A successful pick is stored as the connection in the shared transport, and the change of
 * that state, not the tap itself, moves the user on. From there the way goes to the accounts, or
 * back when an account was already selected. Leaving without a connection resets the transport.
 */
import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent, useRef } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useLeavingSignal } from '@/core/lifecycle/useLeavingSignal';
import { t } from '@/i18n/t';
import { fragment, useParams } from '@/navigation/fragment';
import { frontScreen } from '@/navigation/frontScreen';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { afterNextFrame } from '@/platform/afterNextFrame';
import type { BleDescriptor } from '@/platform/ledgerLink.types';
import { devicesOf } from '@/security/ledger/bleSearch';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { RoundButton } from '@/ui/components/RoundButton';
import { ToastDuration } from '@/ui/feedback/toastStack';
import { LongWaitNote } from '@/ui/feedback/WaitNote';
import { showBluetoothError } from '../data/bluetoothUser';
import { ledgerPort } from '../data/ledgerPort';
import { BleDevice } from './components/BleDevice';
import { BottomButtons } from './components/BottomButtons';
import { PermissionsView } from './components/PermissionsView';
import { StepHeader } from './components/StepHeader';
import { useOnRemoval } from './data/useOnRemoval';

/** Lists what the Bluetooth search finds, and connects the device that the user picks. */
export const LedgerDeviceSelectionFragment = fragment(LedgerDeviceSelectionScreen);

function LedgerDeviceSelectionScreen() {
  const { goBack, navigateLedgerSelectAccount } = useTypedNavigation();
  const { selectedAddress } = useParams<'LedgerDeviceSelection'>();
  const { bleSearchState, ledgerConnection, startBleSearch, reset } = useLedgerTransport();
  const connect = useConnect();
  const isConnected = ledgerConnection?.type === 'ble';

  // Also when the user comes back from the accounts, which ends the connection.
  const isFocused = useIsFocused();
  // Asks for the connection at the moment of the focus: a device that is still connected needs no
  // new search.
  const search = useEffectEvent(() => isConnected || startBleSearch());
  useEffect(() => {
    if (isFocused) search();
  }, [isFocused]);
  // Once connected the link has to outlive this screen, since the screens after it use it.
  useOnRemoval(() => isConnected || reset());

  // A selected address means that the account is already stored and just its device was missing,
  // so there is nothing to choose.
  const moveOn = useEffectEvent(() => {
    if (selectedAddress) goBack();
    else navigateLedgerSelectAccount();
    // Waits a frame for the navigation, so that the front screen, whose toaster is used, is the
    // next one.
    void afterNextFrame().then(sayConnected);
  });
  useEffect(() => {
    if (isConnected) moveOn();
  }, [isConnected]);

  // Without the permissions there is nothing to list, so the explanation takes the place of the
  // list and the scan button.
  if (bleSearchState?.type === 'permissions-failed') {
    return (
      <View style={styles.screen}>
        <StepHeader />
        <PermissionsView />
      </View>
    );
  }
  const devices = devicesOf(bleSearchState);
  // A search has no end of its own, so one that has found a device can be begun anew.
  const isSearching = bleSearchState?.type === 'ongoing' && devices.length === 0;
  return (
    <View style={styles.screen}>
      <StepHeader heading={t('hardwareWallet.devices')} />
      <ScrollView contentContainerStyle={styles.list}>
        {devices.map((device) => (
          <BleDevice key={`ledger-${device.id}`} device={device} onSelect={connect} />
        ))}
      </ScrollView>
      <BottomButtons>
        {isSearching ? <LongWaitNote text={t('hardwareWallet.errors.noDevice')} /> : null}
        <RoundButton title={t('hardwareWallet.actions.scanBluetooth')} loading={isSearching} onPress={startBleSearch} />
      </BottomButtons>
    </View>
  );
}

/** This screen is covered or gone by then. */
const sayConnected = () =>
  frontScreen()?.toaster.show({ message: t('syncStatus.online'), type: 'success', duration: ToastDuration.SHORT });

/** Only the device that was picked last is connected, and none once the screen has gone. */
function useConnect(): (device: BleDescriptor) => Promise<void> {
  const { reset, setLedgerConnection } = useLedgerTransport();
  const leaving = useLeavingSignal();
  // A ref and not state: the answers that arrive later must see the newest pick, and nothing on
  // screen depends on it.
  const picked = useRef<BleDescriptor>(null);

  return (device) => {
    picked.current = device;
    // If A is picked and then B, A's answer finds B here and is dropped, be it a link or an error.
    const isWanted = () => picked.current === device && !leaving().aborted;
    return ledgerPort.openBle(device.id).then(
      (transport) => {
        // Nobody else holds this link, so it would stay open if it weren't closed here.
        if (!isWanted()) return transport.close();
        // Ends the search and any earlier connection. It has to come before the new one is set,
        // which it would end otherwise.
        reset();
        setLedgerConnection({ type: 'ble', transport, device });
      },
      (error) => void (isWanted() && showBluetoothError(error)),
    );
  };
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  list: { paddingHorizontal: 16, paddingBottom: 16 },
});

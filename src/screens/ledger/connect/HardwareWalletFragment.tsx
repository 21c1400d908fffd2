/*
 * Starts the way to a device and leaves it to useWayOn to react to the outcome. A search by
 * Bluetooth leads to the list of devices as soon as it has found something. A connection by cable
 * leads to the accounts, or back if an account was already selected. The searches and the
 * connection are shared through useLedgerTransport, so this screen also reacts to what the list
 * above it connects.
 */
import { useIsFocused, useRoute } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useLeavingSignal } from '@/core/lifecycle/useLeavingSignal';
import { settings } from '@/core/settings';
import { t } from '@/i18n/t';
import { fragment, useParams } from '@/navigation/fragment';
import { openWithInApp } from '@/navigation/links/openWithInApp';
import { closeScreen } from '@/navigation/navigate';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isAndroid } from '@/platform/os';
import { devicesOf } from '@/security/ledger/bleSearch';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { Heading } from '@/ui/components/Heading';
import { Press } from '@/ui/components/Press';
import { RoundButton } from '@/ui/components/RoundButton';
import { useAction } from '@/ui/components/useAction';
import { showAlert } from '@/ui/feedback/showAlert';
import { LongWaitNote } from '@/ui/feedback/WaitNote';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { BottomButtons } from './components/BottomButtons';
import { LedgerPicture } from './components/LedgerPicture';
import { StepHeader } from './components/StepHeader';
import { useOnRemoval } from './data/useOnRemoval';

/** Starts the search for a device, by cable or by Bluetooth. */
export const HardwareWalletFragment = fragment(HardwareWalletScreen);

function HardwareWalletScreen() {
  const theme = useTheme();
  // Tells, once a slow search has failed, whether the screen is already being left.
  const leaving = useLeavingSignal();
  const { bleSearchState, startBleSearch, startHIDSearch, reset } = useLedgerTransport();
  const isSearching = bleSearchState?.type === 'ongoing';
  // The moves to other screens happen in there, not in the handlers of the buttons.
  useWayOn();

  // Covers the search by cable, during which both buttons are blocked. The Bluetooth search has
  // its own state in the transport.
  const [isOpeningUsb, run] = useAction();
  const connectByUsb = () => {
    // A Bluetooth search that finds something now would open its list over this one.
    reset();
    // A failure is told as an alert unless the user has left by then. It is caught here, so the
    // action ends normally either way.
    return startHIDSearch().catch(() => leaving().aborted || showAlert(t('hardwareWallet.errors.noDevice')));
  };

  return (
    <View style={styles.screen}>
      <StepHeader />
      <ScrollView contentContainerStyle={styles.content}>
        <LedgerPicture />
        <Heading
          level={2}
          title={t(
            isAndroid ? 'hardwareWallet.connectionDescriptionAndroid' : 'hardwareWallet.connectionDescriptionIOS',
          )}
          text={t(isAndroid ? 'hardwareWallet.installationAndroid' : 'hardwareWallet.installationIOS')}
        />
        <Press role="link" onPress={() => openWithInApp(`${settings.WEBSITE_URL}/ledger`)} style={styles.guide}>
          <Text style={[Typography.medium17_24, styles.guideText, { color: theme.accent }]}>
            {t('hardwareWallet.installationGuide')}
          </Text>
        </Press>
      </ScrollView>
      <BottomButtons>
        {isSearching || isOpeningUsb ? <LongWaitNote text={t('hardwareWallet.errors.noDevice')} /> : null}
        {isAndroid ? (
          <RoundButton
            title={t('hardwareWallet.actions.connectHid')}
            loading={isOpeningUsb}
            onPress={() => run(connectByUsb)}
          />
        ) : null}
        <RoundButton
          title={t(isAndroid ? 'hardwareWallet.actions.connectBluetooth' : 'hardwareWallet.actions.connect')}
          disabled={isOpeningUsb}
          loading={isSearching}
          onPress={startBleSearch}
        />
      </BottomButtons>
    </View>
  );
}

/** Moves on when devices are found or one is connected. A search that the user leaves ends. */
function useWayOn(): void {
  // The base identifies the navigator for closeScreen, and the key this screen within it.
  const { base, navigateLedgerDeviceSelection, navigateLedgerSelectAccount } = useTypedNavigation();
  const { key } = useRoute();
  const { selectedAddress } = useParams<'Ledger'>();
  const { bleSearchState: search, ledgerConnection, reset } = useLedgerTransport();
  const type = ledgerConnection?.type;

  // Counts as found either when devices are listed or when the search was completed with success,
  // whatever it lists then.
  const hasFound = devicesOf(search).length > 0 || (search?.type === 'completed' && search.success);
  // Becomes false when the list covers this screen, so further devices don't open a second list.
  // Coming back with devices still found opens it again. The hook stands first in the expression
  // because it must run at each render.
  const mayList = useIsFocused() && hasFound;
  // An effect event reads the newest selectedAddress without making the effect run again when it
  // changes.
  const list = useEffectEvent(() => navigateLedgerDeviceSelection({ selectedAddress }));
  useEffect(() => {
    if (mayList) list();
  }, [mayList]);

  // By cable without a selected address the accounts come next, and this screen stays below them.
  // By cable with one the user returns to where they were asked to connect. By Bluetooth the list
  // of devices moves on by itself, so this screen just closes.
  const onConnected = useEffectEvent(() => {
    if (type === 'hid' && !selectedAddress) navigateLedgerSelectAccount();
    // By its key: after a Bluetooth connection the list of devices lies over this screen.
    else closeScreen(base, key);
  });
  // Depends on the type alone, so that it runs when a connection appears and not at other changes
  // of the transport.
  useEffect(() => {
    if (type) onConnected();
  }, [type]);

  // With a connection the removal is part of the way on, and a reset would cut off the device just
  // connected.
  useOnRemoval(() => type || reset());
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  content: { flexGrow: 1, justifyContent: 'center', gap: 16, padding: 16 },
  guide: { alignSelf: 'center' },
  guideText: { textAlign: 'center' },
});

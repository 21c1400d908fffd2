/*
 * Shows which hardware account is connected and lets it sign data. The client and the wallet come
 * from the transport, the address on show from the account in use. Without a connection, a button
 * that offers one takes the place of the form.
 */
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAccountOfKind } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { useOwnBounceable } from '@/core/preferences/addressFormats';
import { fragment } from '@/navigation/fragment';
import { RequestShield } from '@/navigation/RequestShield';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { ellipsiseAddress } from '@/ui/addresses/ellipsiseAddress';
import { HeaderSyncStatus } from '@/ui/components/HeaderSyncStatus';
import { RoundButton } from '@/ui/components/RoundButton';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { SignDataForm } from './components/SignDataForm';

/** Has the device sign application data. What only developers read stays in English. */
export const LedgerSignDataFragment = fragment(LedgerSignDataScreen);

/**
 * It has to stay a function declaration: `fragment` receives it above, while the module loads, and
 * a `const` would not be initialised by then.
 */
function LedgerSignDataScreen() {
  const theme = useTheme();
  const { bottom } = useSafeAreaInsets();
  const { goBack } = useTypedNavigation();
  const { tonTransport, addr, onShowLedgerConnectionError } = useLedgerTransport();
  // This and `useOwnBounceable` get the same `true`, so the address and its format belong to the
  // same kind of account.
  const account = useAccountOfKind(true);
  const { isTestnet: testOnly } = useNetwork();
  const bounceable = useOwnBounceable(true);
  const shown = account?.address.toString({ testOnly, bounceable });
  // Truthy only when address, wallet and client are all there. As all of them are `const`,
  // TypeScript narrows the three by this one check, and the JSX below needs no more.
  const isConnected = shown && addr && tonTransport;

  // The form is mounted only while connected, so losing the link also drops the typed texts and
  // the last answer. The arrow around `onShowLedgerConnectionError` keeps an argument of the press
  // from being taken for `onCancel`.
  return (
    <View style={styles.screen}>
      <SheetHeader title="Ledger Sign app-data" onClosePressed={goBack} />
      <ScrollView
        automaticallyAdjustKeyboardInsets
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={[styles.content, { paddingBottom: bottom + 16 }]}
      >
        <View style={[styles.chip, { backgroundColor: theme.surfaceOnElevation }]}>
          <Text numberOfLines={1} style={[Typography.medium17_24, styles.address, { color: theme.textPrimary }]}>
            {isConnected ? ellipsiseAddress(shown, { start: 6, end: 6 }) : 'Not connected'}
          </Text>
          {account ? <HeaderSyncStatus address={account.addressString} /> : null}
        </View>
        {isConnected ? (
          <SignDataForm client={tonTransport} account={addr} />
        ) : (
          <RoundButton title="Connect ledger" display="text" onPress={() => onShowLedgerConnectionError()} />
        )}
      </ScrollView>
      <RequestShield />
    </View>
  );
}

/**
 * `flexShrink` lets the address give way, so the sync status beside it stays inside the chip.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  content: { padding: 16, gap: 16 },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'center',
    gap: 8,
    marginBottom: 4,
    paddingHorizontal: 12,
    paddingVertical: 4,
    borderRadius: 16,
  },
  address: { flexShrink: 1 },
});

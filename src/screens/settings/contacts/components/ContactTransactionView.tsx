/*
 * Finds the best name for an address that is not in the book and draws it as a row with an "add"
 * pill. The pill is only text: the press belongs to the whole row, which opens the form for a new
 * contact with the address filled in.
 */
import { StyleSheet, Text } from 'react-native';
import { useNetwork } from '@/core/network';
import { useWalletSettings } from '@/core/preferences/walletSettings';
import { t } from '@/i18n/t';
import { useDefaultWalletName } from '@/i18n/useWalletName';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useKnownWallets } from '@/sync/parties/knownWallets';
import { useShownAddress } from '@/sync/parties/useShownAddress';
import type { Address } from '@/ton/address';
import { ellipsiseAddress } from '@/ui/addresses/ellipsiseAddress';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { PartyRow } from './PartyRow';

/** Offers to make a contact of somebody from the history. */
export function ContactTransactionView({ address }: { address: Address }) {
  const theme = useTheme();
  const { isTestnet: testOnly } = useNetwork();
  const { navigate } = useTypedNavigation();
  const shown = useShownAddress(address);
  // The lookup goes by text, so the address has to be written with the same network flag as the
  // wallets it is compared with.
  const known = useKnownWallets(testOnly).get(address.toString({ testOnly }));
  // The user's other wallets are no strangers either.
  const [{ name }] = useWalletSettings(address);
  const defaultNameOf = useDefaultWalletName();
  // The names are tried in order: known wallet, the wallet's own settings, default wallet name,
  // then "unknown". An empty name counts as none and falls through to the next. The subtitle is
  // shortened, but the route gets the full address, since the form has to parse it.
  return (
    <PartyRow
      address={address}
      title={known?.name || name || defaultNameOf(address) || t('contacts.unknown')}
      subtitle={ellipsiseAddress(shown, { start: 4, end: 4 })}
      onPress={() => navigate('ContactNew', { address: shown })}
    >
      <Text
        style={[
          Typography.medium15_20,
          styles.pill,
          { color: theme.accent, backgroundColor: theme.surfaceOnElevation },
        ]}
      >
        {t('common.add')}
      </Text>
    </PartyRow>
  );
}

const styles = StyleSheet.create({
  pill: { paddingHorizontal: 16, paddingVertical: 8, borderRadius: 18, overflow: 'hidden' },
});

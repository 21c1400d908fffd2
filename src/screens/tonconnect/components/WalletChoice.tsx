/*
 * Draws the wallets of the app state as rows and reports a tap through `onChoose`, while the
 * choice itself stays with the parent and comes back as `chosen`. When fixed, it shows the chosen
 * wallet without the surrounding group. Otherwise the wallet in use leads, the first two rows stay
 * in view and a button folds the rest. The one state held here is whether that fold is open.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import type { WalletAccount } from '@/core/appState/appState';
import { useAppState } from '@/core/appState/appStateAtom';
import { useNetwork } from '@/core/network';
import { useBounceableWalletFormat } from '@/core/preferences/addressFormats';
import { t } from '@/i18n/t';
import { useDefaultWalletName } from '@/i18n/useWalletName';
import { useKnownWallets } from '@/sync/parties/knownWallets';
import { WalletVersions } from '@/ton/wallets/versions';
import { WalletItem } from '@/ui/addresses/WalletItem';
import { Press } from '@/ui/components/Press';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

const ALWAYS_SHOWN = 2;

interface WalletChoiceProps {
  chosen: WalletAccount;
  /** Shows the chosen one alone. */
  isFixed: boolean;
  onChoose: (account: WalletAccount) => void;
}

/** The wallets that live on this device, the selected one first. */
export function WalletChoice({ chosen, isFixed, onChoose }: WalletChoiceProps) {
  const theme = useTheme();
  const { isTestnet } = useNetwork();
  const [bounceableFormat] = useBounceableWalletFormat();
  const knownWallets = useKnownWallets(isTestnet);
  const { addresses, selected } = useAppState();
  const defaultNameOf = useDefaultWalletName();
  const [isOpen, setOpen] = useState(false);

  const isChosen = ({ address }: WalletAccount) => address.equals(chosen.address);
  const rowOf = (account: WalletAccount) => (
    <WalletItem
      key={account.address.toRawString()}
      address={account.address}
      defaultName={defaultNameOf(account.address)}
      selected={isChosen(account)}
      hideSelect={isFixed}
      onSelect={() => onChoose(account)}
      bounceableFormat={bounceableFormat}
      isW5={account.version === WalletVersions.v5R1}
      isTestnet={isTestnet}
      knownWallets={knownWallets}
      style={styles.row}
    />
  );
  // Below the hooks, so that their order holds if `isFixed` changes between renders. Nothing is
  // drawn when `chosen` is not among the addresses.
  if (isFixed) return addresses.filter(isChosen).map(rowOf);

  // With addresses A, B, C and `selected` 2 this gives C, A, B. With -1, `slice(-1, 0)` is empty
  // and the filter keeps all three, so no undefined row arises.
  const ordered = [...addresses.slice(selected, selected + 1), ...addresses.filter((_, index) => index !== selected)];
  // Empty for one or two wallets, and then there is no button. With five wallets it holds three,
  // and the button says 3 even while the chosen one among them is shown below it.
  const more = ordered.slice(ALWAYS_SHOWN);
  return (
    <View role="radiogroup" aria-label={t('common.wallets')} style={styles.list}>
      {ordered.slice(0, ALWAYS_SHOWN).map(rowOf)}
      {more.length > 0 ? (
        <Press role="button" expanded={isOpen} onPress={() => setOpen(!isOpen)} style={styles.more}>
          <Text style={[Typography.medium15_20, { color: theme.accent }]}>
            {t('auth.apps.moreWallets', { count: more.length })}
          </Text>
          <View style={isOpen && styles.turned}>
            <Icon name="chevronDown" size={14} color={theme.accent} />
          </View>
        </Press>
      ) : null}
      {/* What is about to be connected never folds away. */}
      {(isOpen ? more : more.filter(isChosen)).map((account) => (
        <Animated.View key={account.address.toRawString()} entering={FadeIn}>
          {rowOf(account)}
        </Animated.View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  list: { gap: 8 },
  row: { marginBottom: 0, paddingVertical: 16 },
  more: { flexDirection: 'row', alignItems: 'center', alignSelf: 'center', gap: 6, padding: 12, borderRadius: 12 },
  turned: { transform: [{ rotate: '180deg' }] },
});

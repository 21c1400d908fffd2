import { memo } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { useAppState } from '@/core/appState/appStateAtom';
import { useSetAppState } from '@/core/saveAccounts';
import { useWalletSettings } from '@/core/walletSettings';
import { t } from '@/i18n/t';
import type { KnownWallets } from '@/sync/knownWallets';
import type { Address } from '@/ton/address';
import { WalletVersions } from '@/ton/wallets/versions';
import { Avatar } from '../avatars/Avatar';
import { avatarColors } from '../avatars/avatarColors';
import { avatarHash } from '../avatars/avatarHash';
import { Press } from '../components/Press';
import { SelectionMark } from '../components/SelectionMark';
import { useScreenActions } from '../screenActions';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';
import { ellipsiseAddress } from './ellipsiseAddress';
import { VersionTag } from './VersionTag';

interface WalletItemProps {
  /** Among the user's wallets, from 0. */
  index: number;
  address: Address;
  selected?: boolean;
  /** In place of selecting the wallet and going home. */
  onSelect?: (address: Address) => void;
  style?: StyleProp<ViewStyle>;
  /** Draws no tick. */
  hideSelect?: boolean;
  bounceableFormat?: boolean;
  isW5?: boolean;
  isTestnet: boolean;
  knownWallets?: KnownWallets;
}

/** One of the user's wallets, wherever the user picks one. */
export const WalletItem = memo(function WalletItem(props: WalletItemProps) {
  const { index, address, selected = false, onSelect, style, hideSelect } = props;
  const { bounceableFormat = false, isW5, isTestnet, knownWallets } = props;
  const theme = useTheme();
  const [settings] = useWalletSettings(address);
  const state = useAppState();
  const setAppState = useSetAppState();
  const { openHome } = useScreenActions();

  const friendly = address.toString({ testOnly: isTestnet });
  const color = settings.color ?? avatarHash(friendly, avatarColors.length);

  const select = () => {
    if (onSelect) return onSelect(address);
    if (!selected) {
      const position = state.addresses.findIndex((account) => account.address.equals(address));
      if (position < 0) return;
      setAppState({ ...state, selected: position }, isTestnet);
    }
    openHome?.();
  };

  return (
    <Press
      role={hideSelect ? 'button' : 'radio'}
      checked={hideSelect ? undefined : selected}
      onPress={select}
      style={[styles.row, { backgroundColor: theme.surfaceOnElevation }, style]}
    >
      <View style={[styles.avatar, { backgroundColor: theme.accent }]}>
        <Avatar
          id={friendly}
          size={46}
          theme={theme}
          borderWidth={0}
          hash={settings.avatar}
          backgroundColor={avatarColors[color]}
          knownWallets={knownWallets}
        />
      </View>
      <View style={styles.texts}>
        <View style={styles.nameLine}>
          <Text numberOfLines={1} style={[Typography.semiBold17_24, styles.name, { color: theme.textPrimary }]}>
            {settings.name || `${t('common.wallet')} ${index + 1}`}
          </Text>
          {isW5 ? <VersionTag version={WalletVersions.v5R1} /> : null}
        </View>
        <Text style={[Typography.regular15_20, styles.address]}>
          {ellipsiseAddress(address.toString({ testOnly: isTestnet, bounceable: bounceableFormat }))}
        </Text>
      </View>
      {hideSelect ? null : <SelectionMark selected={selected} />}
    </Press>
  );
});

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    padding: 20,
    marginBottom: 16,
    borderRadius: 20,
  },
  avatar: { width: 46, height: 46, marginRight: 12, borderRadius: 23 },
  texts: { flexGrow: 1, flexShrink: 1 },
  nameLine: { flexDirection: 'row', alignItems: 'center', marginBottom: 2 },
  name: { flexShrink: 1, maxWidth: '90%' },
  // The same on light and dark.
  address: { color: '#838D99' },
});

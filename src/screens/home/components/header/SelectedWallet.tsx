/*
 * Resolves which wallet is in use, then draws its avatar with a sync dot and an edit badge beside
 * its name. The presence of ledgerName switches the source of the address, the avatar's look and
 * the settings screen that opens. Saved settings for that address supply the name, picture and
 * colour, with fallbacks for the name. The animated style from the header reaches only the name,
 * so the avatar stays visible while the name fades.
 */
import { type ComponentProps, memo } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useAppState } from '@/core/appState/appStateAtom';
import { useNetwork } from '@/core/network';
import { useWalletSettings } from '@/core/preferences/walletSettings';
import { t } from '@/i18n/t';
import { useDefaultWalletName } from '@/i18n/useWalletName';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { useKnownWallets } from '@/sync/parties/knownWallets';
import { parseAddress } from '@/ton/address';
import { Avatar } from '@/ui/avatars/Avatar';
import { avatarColor } from '@/ui/avatars/avatarColors';
import { HeaderSyncStatus } from '@/ui/components/HeaderSyncStatus';
import { PerfText } from '@/ui/components/PerfText';
import { Press } from '@/ui/components/Press';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

interface SelectedWalletProps {
  onLightBackground?: boolean;
  /** Shows the hardware-wallet account in use, which has this name. */
  ledgerName?: string;
  /** Of the name alone. */
  headerContentAnimatedStyle?: ComponentProps<typeof Animated.View>['style'];
}

/** Picture and name of the wallet in use: one leads to its settings, the other to the other wallets. */
export const SelectedWallet = memo(function SelectedWallet(props: SelectedWalletProps) {
  const { onLightBackground, ledgerName, headerContentAnimatedStyle } = props;
  const theme = useTheme();
  const { isTestnet } = useNetwork();
  const { navigate } = useTypedNavigation();
  const knownWallets = useKnownWallets(isTestnet);
  const { addresses, selected } = useAppState();
  const ledger = useLedgerTransport().addr;

  const defaultNameOf = useDefaultWalletName();
  // Tested against undefined, so even an empty name selects the hardware-wallet account.
  const isLedger = ledgerName !== undefined;
  // An index that no longer matches an entry falls back to the first wallet. With no wallets at
  // all the result is undefined.
  const address = isLedger ? parseAddress(ledger?.address ?? '') : (addresses[selected] ?? addresses[0])?.address;
  const [settings] = useWalletSettings(address ?? undefined);
  // Has to stay below the hooks: an address can appear or go between renders, and React needs the
  // same hooks to run in the same order each time.
  if (!address) return null;

  // The network is part of this text form, so the same wallet has a different string on testnet.
  // Avatar, fallback colour and sync status all receive this one string and have to keep agreeing
  // on it.
  const friendly = address.toString({ testOnly: isTestnet });
  // The user's own name wins, then the hardware account's, then the default one. An empty saved
  // name counts as none because of the || operator. On testnet "Savings" is shown as "[test]
  // Savings", while a name that already starts with that prefix isn't given a second one.
  const ownName = settings.name || ledgerName || defaultNameOf(address);
  // Nobody takes test coins for money, whatever their wallet is called.
  const name = isTestnet && !ownName.startsWith('[test] ') ? `[test] ${ownName}` : ownName;
  const text = onLightBackground ? theme.black : theme.textUnchangeable;
  // Fills the rim around the sync dot, so it has to match the background the chip lies on.
  const behind = onLightBackground ? theme.white : theme.backgroundUnchangeable;
  return (
    <View style={styles.chip}>
      <Press
        role="button"
        label={`${t('contacts.edit')}: ${name}`}
        onPress={() => navigate(isLedger ? 'LedgerWalletSettings' : 'WalletSettings')}
      >
        <Avatar
          id={friendly}
          size={48}
          theme={theme}
          borderWidth={0}
          hash={settings.avatar}
          knownWallets={knownWallets}
          backgroundColor={avatarColor(friendly, settings.color)}
          isLedger={isLedger}
        />
        <View style={[styles.status, { backgroundColor: behind }]}>
          <HeaderSyncStatus address={friendly} size={12} />
        </View>
        <View style={[styles.badge, { backgroundColor: theme.surfaceOnDark }]}>
          <Icon name="edit" size={10} color={theme.iconUnchangeable} />
        </View>
      </Press>
      <Animated.View style={[styles.nameBox, headerContentAnimatedStyle]}>
        <Press role="button" onPress={() => navigate('AccountSelector')} style={styles.name}>
          {/* The wallets' ordinary names differ only in the number at their end. */}
          <PerfText
            numberOfLines={1}
            ellipsizeMode="middle"
            style={[Typography.semiBold17_24, styles.text, { color: text }]}
          >
            {name}
          </PerfText>
          <Icon name="chevronDown" size={14} color={text} style={styles.chevron} />
        </Press>
      </Animated.View>
    </View>
  );
});

/**
 * The status dot is a circle because 12 plus a padding of 2 on both sides makes 16, twice its
 * radius of 8. The name's text may shrink but the chevron may not, so a long name is cut in its
 * middle instead of pushing the arrow away.
 */
const styles = StyleSheet.create({
  chip: { flexDirection: 'row', alignItems: 'center', flexShrink: 1, gap: 10 },
  // The rim sets the dot off from the picture.
  status: { position: 'absolute', top: -2, right: -2, padding: 2, borderRadius: 8 },
  badge: {
    position: 'absolute',
    right: -2,
    bottom: -2,
    width: 18,
    height: 18,
    borderRadius: 9,
    alignItems: 'center',
    justifyContent: 'center',
  },
  nameBox: { flexShrink: 1 },
  name: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  text: { flexShrink: 1 },
  chevron: { flexShrink: 0 },
});

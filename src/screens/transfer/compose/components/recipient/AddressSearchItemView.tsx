/*
 * Draws one row of the recipient search: an avatar, the title and the address. The item's address
 * is turned into a string for the current network, and that string is the key to the wallet's
 * settings, its contract info and the known wallets. What these yield decides the avatar and the
 * address format, and a press hands the same format on.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useNetwork } from '@/core/network';
import { useOwnBounceable } from '@/core/preferences/addressFormats';
import { useWalletSettings } from '@/core/preferences/walletSettings';
import type { AddressSearchItem } from '@/navigation/params/settings';
import { useContractInfo } from '@/sync/parties/contractInfo';
import { useForcedAvatarType } from '@/sync/parties/forcedAvatar';
import { useKnownWallets } from '@/sync/parties/knownWallets';
import { AddressComponent } from '@/ui/addresses/AddressComponent';
import { Avatar } from '@/ui/avatars/Avatar';
import { avatarColor } from '@/ui/avatars/avatarColors';
import { ForcedAvatar } from '@/ui/avatars/ForcedAvatar';
import { Press } from '@/ui/components/Press';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

interface AddressSearchItemViewProps {
  item: AddressSearchItem;
  /** Gets the item in the form that the row showed. */
  onPress: (item: AddressSearchItem) => void;
}

/**
 * Memoized for long lists: a row renders again when its item or onPress changes, or when one of
 * the hooks has news, such as contract info that arrives later.
 */
export const AddressSearchItemView = memo(function AddressSearchItemView(props: AddressSearchItemViewProps) {
  const { item, onPress } = props;
  const theme = useTheme();
  const { isTestnet } = useNetwork();
  const bounceableFormat = useOwnBounceable(item.isLedger);
  // On testnet the string differs from that on mainnet, so lookups by it are separate for each
  // network.
  const friendly = item.addr.address.toString({ testOnly: isTestnet });
  const [{ avatar, color }] = useWalletSettings(friendly);
  const knownWallets = useKnownWallets(isTestnet);
  const contractInfo = useContractInfo(friendly);
  const forced = useForcedAvatarType({ address: friendly, contractInfo });

  // A forced avatar comes first, then the item's own 'nuvela' type, which counts as proven. With
  // neither, this is null and the ordinary avatar is drawn. An unproven service keeps its picture
  // but loses the verification icon.
  const service = forced ?? (item.type === 'nuvela' ? { type: item.type, proven: true } : null);
  const known = knownWallets.has(friendly);
  // The format from the preferences applies only once the contract is known to be a wallet. If
  // that format is false and the item says true, a wallet shows false, while another contract, or
  // one whose info is still absent, shows true.
  const isBounceable = contractInfo?.kind === 'wallet' ? bounceableFormat : item.addr.isBounceable;

  // Passes a copy with the displayed isBounceable and the known flag, leaving the item itself
  // unchanged, as it may be shared with the list.
  return (
    <Press
      role="button"
      onPress={() => onPress({ ...item, addr: { ...item.addr, isBounceable }, known })}
      style={styles.row}
    >
      {service ? (
        <ForcedAvatar type={service.type} size={46} hideVerifIcon={!service.proven} icProps={{ position: 'right' }} />
      ) : (
        <Avatar
          id={friendly}
          address={friendly}
          size={46}
          theme={theme}
          hash={avatar}
          backgroundColor={avatarColor(friendly, color)}
          borderWidth={0}
          markContact={item.type === 'contact'}
          icProps={{ isOwn: item.type === 'own' }}
          isLedger={item.isLedger}
          knownWallets={knownWallets}
        />
      )}
      <View style={styles.texts}>
        <Text numberOfLines={1} style={[Typography.semiBold17_24, styles.name, { color: theme.textPrimary }]}>
          {item.title}
        </Text>
        <Text numberOfLines={1} style={[Typography.regular15_20, { color: theme.textSecondary }]}>
          <AddressComponent address={item.addr.address} testOnly={isTestnet} bounceable={isBounceable} known={known} />
        </Text>
      </View>
    </Press>
  );
});

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 10 },
  texts: { flex: 1, gap: 2 },
  // Else a name that is written from right to left would begin at the far edge.
  name: { alignSelf: 'flex-start', maxWidth: '100%' },
});

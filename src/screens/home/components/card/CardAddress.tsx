import { StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/t';
import { type Address, parseAddress } from '@/ton/address';
import { addressCopiedText } from '@/ui/addresses/getAddressName';
import { SolanaWalletAddress } from '@/ui/addresses/SolanaWalletAddress';
import { WalletAddress } from '@/ui/addresses/WalletAddress';
import { ToastDuration, type ToastProps } from '@/ui/feedback/toastStack';
import type { Theme } from '@/ui/theme/palettes';
import { Typography } from '@/ui/theme/typography';
import { useNuvelaAccountTargets } from '../../../transfer/data/nuvelaTargets';
import { useFavoriteNuvelaAccount } from '../../data/favoriteNuvelaAccount';
import { useToastMargin } from '../tabBar';

interface CardAddressProps {
  address: Address;
  /** Whether home shows the chain wallet, not its cards. */
  isWallet: boolean;
  theme: Theme;
}

/** Whose money the card shows. A tap copies the address. */
export function CardAddress({ address, isWallet, theme }: CardAddressProps) {
  const [favorite] = useFavoriteNuvelaAccount(address);
  const targets = useNuvelaAccountTargets(address);
  const marginBottom = useToastMargin();
  const text = [Typography.regular15_20, { color: theme.textUnchangeable }];
  const view = {
    ellipsize: { start: 6, end: 6 },
    disableContextMenu: true,
    copyOnPress: true,
    withCopyIcon: true,
    copyToastProps: { marginBottom, duration: ToastDuration.SHORT },
    textStyle: text,
    style: styles.address,
  };
  const account = isWallet ? undefined : favorite;
  const label = account ? t('wallet.mainAccount') : t('wallet.owner');
  const place = account && parseAddress(account);
  const memo = place && targets.find((target) => target.address.equals(place))?.memo;
  return (
    <View style={styles.line}>
      {isWallet ? null : <Text style={text}>{`${label}: `}</Text>}
      {account ? (
        <SolanaWalletAddress
          address={account}
          addressNameType="direct-deposit"
          {...view}
          copyToastProps={memo ? { marginBottom, ...memoToast(memo) } : view.copyToastProps}
        />
      ) : (
        <WalletAddress address={address} theme={theme} {...view} />
      )}
    </View>
  );
}

/** The address goes to an app that knows nothing of the comment, without which the coins are sent back. */
const memoToast = (memo: string): Partial<ToastProps> => ({
  message: `${addressCopiedText('direct-deposit')}\n${t('transfer.error.memoRequired')}: "${memo.replace(' ', '\u00a0')}"`,
  type: 'warning',
  duration: ToastDuration.LONG,
});

const styles = StyleSheet.create({
  line: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 16,
    opacity: 0.5,
  },
  address: { gap: 6, paddingVertical: 8 },
});

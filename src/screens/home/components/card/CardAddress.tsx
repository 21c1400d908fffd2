/*
 * Shows one line under the card's amount: in cards mode the owner's label and an address, in
 * wallet mode the address alone. The favourite card account decides both the label and which
 * address is drawn, and both variants share one set of display and copy props. For a card
 * account's own address, copiedNote replaces the plain toast with a longer warning about what that
 * account accepts.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useOwnBounceable } from '@/core/preferences/addressFormats';
import { t } from '@/i18n/t';
import { useToastMargin } from '@/navigation/tabBar';
import type { GeneralNuvelaAccount } from '@/sync/card/cardRecords';
import { demandedMemo, hasDirectDeposit, isOnTon } from '@/sync/card/directDeposit';
import { useFavoriteNuvelaAccount } from '@/sync/card/favoriteNuvelaAccount';
import type { Address } from '@/ton/address';
import { addressCopiedText } from '@/ui/addresses/getAddressName';
import { SolanaWalletAddress } from '@/ui/addresses/SolanaWalletAddress';
import { WalletAddress } from '@/ui/addresses/WalletAddress';
import { ToastDuration, type ToastProps } from '@/ui/feedback/toastStack';
import { getAccountName } from '@/ui/format/getAccountName';
import type { Theme } from '@/ui/theme/palettes';
import { Typography } from '@/ui/theme/typography';

interface CardAddressProps {
  address: Address;
  isLedger?: boolean;
  /** Whether home shows the chain wallet, not its cards. */
  isWallet: boolean;
  theme: Theme;
}

/** Whose money the card shows. A tap copies the address. */
export function CardAddress({ address, isLedger, isWallet, theme }: CardAddressProps) {
  const [, , favorite] = useFavoriteNuvelaAccount(address);
  const bounceable = useOwnBounceable(isLedger);
  const marginBottom = useToastMargin();
  const text = [Typography.regular15_20, { color: theme.textUnchangeable }];
  // Spread into both address components so that they look and copy alike. The card variant sets
  // copyToastProps again after the spread, merging these values in, so the bottom margin survives
  // while SHORT gives way to LONG.
  const view = {
    ellipsize: { start: 6, end: 6 },
    disableContextMenu: true,
    copyOnPress: true,
    withCopyIcon: true,
    copyToastProps: { marginBottom, duration: ToastDuration.SHORT },
    textStyle: text,
    style: styles.address,
  };
  // Undefined in wallet mode, and also in cards mode when there is no favourite; the label then
  // falls back to the owner text. An account without an address still gives its name to the label,
  // but the wallet's address is shown.
  const account = isWallet ? undefined : favorite;
  const label = account ? getAccountName(account.type, account.accountIndex, account.name) : t('wallet.owner');
  return (
    <View style={styles.line}>
      {isWallet ? null : (
        <Text numberOfLines={1} style={text}>
          {`${label}:`}
        </Text>
      )}
      {account?.address ? (
        <SolanaWalletAddress
          address={account.address}
          addressNameType="direct-deposit"
          {...view}
          copyToastProps={{ ...view.copyToastProps, ...copiedNote(account) }}
        />
      ) : (
        <WalletAddress address={address} bounceable={bounceable} theme={theme} {...view} />
      )}
    </View>
  );
}

/** The address goes to an app that can't know what the account takes. */
function copiedNote(account: GeneralNuvelaAccount): Partial<ToastProps> {
  const look = { type: 'warning', duration: ToastDuration.LONG } as const;
  if (!hasDirectDeposit(account)) {
    return { ...look, message: `${addressCopiedText()}\n${t('products.nuvela.noDirectDeposit.warningTitle')}` };
  }
  const { network, cryptoCurrency } = account;
  const memo = demandedMemo(account);
  // Missing parts stay falsy and are filtered out before joining: an account with a currency but
  // no memo gives two lines, one with neither gives just the first.
  const lines = [
    addressCopiedText('direct-deposit'),
    cryptoCurrency &&
      t('products.nuvela.accounts.takesOnly', {
        symbol: cryptoCurrency.ticker,
        networkName: isOnTon(network) ? 'TON' : 'Solana',
      }),
    memo && `${t('transfer.error.memoRequired')}: "${memo.replace(' ', '\u00a0')}"`,
  ];
  return { ...look, message: lines.filter(Boolean).join('\n') };
}

const styles = StyleSheet.create({
  line: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'center',
    // A blank at a text's end has no width.
    columnGap: 4,
    paddingHorizontal: 16,
    opacity: 0.5,
  },
  address: { gap: 6, paddingVertical: 8 },
});

/*
 * Draws the left part of an account's row: the currency's icon, the account's name, and on request
 * its address and the mark of the main account. The icon depends on a jetton lookup for the owner,
 * while the texts come straight from the account.
 */
import { StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/t';
import type { GeneralNuvelaAccount } from '@/sync/card/cardRecords';
import { isOnTon } from '@/sync/card/directDeposit';
import { useJetton } from '@/sync/jettons/useJetton';
import type { Address } from '@/ton/address';
import { AddressComponent } from '@/ui/addresses/AddressComponent';
import { PerfText } from '@/ui/components/PerfText';
import { getAccountName } from '@/ui/format/getAccountName';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { resolveNuvelaIcon } from './resolveNuvelaIcon';

interface AccountTitleProps {
  owner: Address;
  account: GeneralNuvelaAccount;
  /**
   * Has no effect on an account that has no address yet.
   */
  withAddress?: boolean;
  isFavorite?: boolean;
}

/** An account's currency and name. */
export function AccountTitle({ owner, account, withAddress, isFavorite }: AccountTitleProps) {
  const { type, accountIndex, name, address, network, cryptoCurrency } = account;
  const theme = useTheme();
  // A token contract counts as a jetton master only on TON. For another network the hook gets
  // undefined, and the icon is resolved from the ticker alone. The hook itself is called in either
  // case, as hooks must be.
  const jetton = useJetton({ owner, master: isOnTon(network) ? cryptoCurrency?.tokenContract : undefined });
  return (
    <View style={styles.line}>
      {resolveNuvelaIcon({ image: jetton?.icon, ticker: cryptoCurrency?.ticker })}
      <View style={styles.texts}>
        {/* The accounts' ordinary names differ only in the number at their end. */}
        <PerfText
          numberOfLines={1}
          ellipsizeMode="middle"
          style={[Typography.semiBold17_24, { color: theme.textPrimary }]}
        >
          {getAccountName(type, accountIndex, name)}
        </PerfText>
        {withAddress && address ? (
          <Text numberOfLines={1} style={[Typography.regular15_20, { color: theme.textSecondary }]}>
            <AddressComponent address={address} />
          </Text>
        ) : null}
      </View>
      {isFavorite ? (
        <View role="img" aria-label={t('wallet.mainAccount')} style={styles.mark}>
          <Icon name="star" size={16} color={theme.warning} isFilled />
        </View>
      ) : null}
    </View>
  );
}

/**
 * `flexShrink` lets a long name give way to the star instead of pushing it out. The star's box is
 * 24 wide around an icon of 16, which leaves 4 on each side. The margin of -4 takes that back, so
 * the star stands 8 from the text, like the gap between icon and name.
 */
const styles = StyleSheet.create({
  line: { flex: 1, minWidth: 96, flexDirection: 'row', alignItems: 'center', gap: 8 },
  texts: { flexShrink: 1 },
  mark: { width: 24, height: 24, marginLeft: -4, alignItems: 'center', justifyContent: 'center' },
});

/*
 * Draws one exchange order as a pressable row: a tile with a sign, the amount to be received, and
 * a line on how the order stands. The order's status and its paid mark are reduced to one group,
 * which then decides the sign, the colour, the plus and the text. While the group is 'initial',
 * the row also counts down to the order's expiry. A press hands the whole order back to the
 * caller.
 */
import { useAtomValue } from 'jotai';
import { memo, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { isPaidAtom } from '@/sync/exchange/marks';
import type { ChangellyTransaction } from '@/sync/exchange/orderRecords';
import { PendingIcon } from '@/ui/components/PendingIcon';
import { Press } from '@/ui/components/Press';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { receivedText } from '../data/decimals';
import { groupOf, tickerName } from '../data/vocabulary';
import { OrderCountdown } from './OrderCountdown';

interface OrderItemViewProps {
  order: ChangellyTransaction;
  onPress: (order: ChangellyTransaction) => void;
}

/**
 * `memo` compares props by identity, so a row skips its parent's render only if it gets the same
 * order object and the same `onPress` again.
 */
export const OrderItemView = memo(function OrderItemView({ order, onPress }: OrderItemViewProps) {
  const theme = useTheme();
  const network = useNetwork();
  // Made once for the row's life, since `useAtomValue` goes by the atom's identity and would
  // subscribe anew to a new atom on each render. It stays tied to the first order, so another
  // order needs a row with another key.
  const [paidAtom] = useState(() => isPaidAtom(order, network));
  // May come out empty, and then the tile has no sign and the second line no text.
  const group = groupOf(order.status, useAtomValue(paidAtom));
  // Anybody can have an order made out to this wallet, and say that they have paid.
  const comes = group === 'pending' || group === 'success';
  // The network fee is already off: '10' with a fee of '0.5' gives '9.5'. It is empty when either
  // can't be read, and then the plus and the ticker are left out as well.
  const amount = receivedText(order.amountExpectedTo, order.networkFee);
  const second = [Typography.regular15_20, { color: theme.textSecondary }];
  return (
    <Press role="button" onPress={() => onPress(order)} style={[styles.row, { backgroundColor: theme.surfaceOnBg }]}>
      <View style={[styles.tile, { backgroundColor: theme.divider }]}>
        <Icon name="swap" color={theme.iconPrimary} />
        {group === 'initial' || group === 'pending' ? <PendingIcon borderColor={theme.surfaceOnElevation} /> : null}
        {group === 'success' || group === 'failure' ? <Mark isSuccess={group === 'success'} /> : null}
      </View>
      <View style={styles.lines}>
        <View style={styles.line}>
          <Text numberOfLines={1} style={[Typography.semiBold17_24, styles.shrinks, { color: theme.textPrimary }]}>
            {t('order.deposit')}
          </Text>
          <Text
            style={[
              Typography.semiBold17_24,
              styles.amount,
              { color: comes ? theme.accentGreen : theme.textSecondary },
            ]}
          >
            {amount && `${comes ? '+' : ''}${amount} ${tickerName(order.toCurrency)}`}
          </Text>
        </View>
        <View style={styles.line}>
          <Text style={[second, styles.shrinks]}>
            {group === 'initial' ? t('order.waitingForTransfer') : group && t(`order.info.status.${group}`)}
          </Text>
          {group === 'initial' ? (
            <View style={styles.timeLeft}>
              <Icon name="clock" size={16} color={theme.iconPrimary} />
              <OrderCountdown expiresAt={order.expiresAt} style={second} />
            </View>
          ) : null}
        </View>
      </View>
    </Press>
  );
});

/**
 * Placed absolutely, so it hangs over the tile's corner without pushing the swap icon out of the
 * middle.
 */
function Mark({ isSuccess }: { isSuccess: boolean }) {
  const { accentGreen, accentRed, white } = useTheme();
  return (
    <View style={[styles.mark, { backgroundColor: isSuccess ? accentGreen : accentRed, borderColor: white }]}>
      <Icon name={isSuccess ? 'check' : 'close'} size={12} color={white} />
    </View>
  );
}

/**
 * `as const` keeps the literal types. Widened to plain strings, the two would not fit the style
 * types after the spread.
 */
const centred = { alignItems: 'center', justifyContent: 'center' } as const;

/**
 * In a line, the title gives way and the amount does not, so a narrow screen cuts the title first.
 * `maxWidth` still holds a very long amount to the line's width.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 20, borderRadius: 20 },
  tile: { ...centred, width: 46, height: 46, borderRadius: 23 },
  mark: {
    ...centred,
    position: 'absolute',
    right: -2,
    bottom: -2,
    width: 18,
    height: 18,
    borderRadius: 10,
    borderWidth: 1,
  },
  lines: { flex: 1 },
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 8 },
  shrinks: { flexShrink: 1 },
  amount: { flexShrink: 0, maxWidth: '100%', textAlign: 'right' },
  timeLeft: { flexDirection: 'row', alignItems: 'center', gap: 4 },
});

/*
 * Renders an order for reading: its status, a heading, a card with what to pay and where, and
 * lines with what it brings. The record's raw fields first become a name and a tag for each of the
 * two currencies, and the amounts, the rate and the fee are labelled from these pairs. `isPayable`
 * takes precedence over the heading that the status would give, and it also turns on copying.
 * Otherwise `headingOf` picks the texts from the status and the paid mark.
 */
import { StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/t';
import type { ChangellyTransaction } from '@/sync/exchange/orderRecords';
import { addSpaceSeparators } from '@/ui/format/digits';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { labelOf, rateLine, withLabel } from '../data/coinFace';
import { amountText, orderRateText, receivedText } from '../data/decimals';
import { usePayoutLabel } from '../data/usePayoutLabel';
import { capitalised, chainTag, getOrderState, groupOf, KNOWN_TICKERS, tickerName } from '../data/vocabulary';
import { OrderInfoLine } from './OrderInfoLine';
import { OrderInfoRich } from './OrderInfoRich';
import { OrderStatus } from './OrderStatus';

interface OrderDetailsProps {
  order: ChangellyTransaction;
  /** Only then it asks for a deposit, and amount and address can be copied. */
  isPayable: boolean;
  /** The exchange may not have seen the deposit yet. */
  isPaid: boolean;
}

/** Where an order stands, what has to be paid where, and what it brings. */
export function OrderDetails({ order, isPayable, isPaid }: OrderDetailsProps) {
  const theme = useTheme();
  const wallet = usePayoutLabel(order.payoutAddress);
  // The record's network goes with the paid currency. The chain of the received one is looked up
  // by its ticker instead, and an unknown ticker falls back to an empty network.
  const network = order.network ?? '';
  const paid = { name: tickerName(order.fromCurrency), tag: chainTag(network) };
  const got = { name: tickerName(order.toCurrency), tag: chainTag(KNOWN_TICKERS.get(order.toCurrency) ?? '') };
  // Used twice: the card shows it with the bare name, because the tag is passed separately there,
  // and the last line shows it with the full label. A missing amount reads as 0.
  const amount = addSpaceSeparators(order.amountExpectedFrom ?? '0');
  // May come out empty; `received &&` below then keeps a lone `~` off the line.
  const received = withLabel(receivedText(order.amountExpectedTo, order.networkFee), got);
  const [title, description] = isPayable
    ? [t('order.sendToDeposit', { currency: paid.name }), t('order.waitingTransfer')]
    : headingOf(order, isPaid);

  // The amount and the address get a `copyMessage` only while the order is payable, so nobody is
  // invited to copy a deposit address that shouldn't be paid any more.
  return (
    <View style={styles.column}>
      <OrderStatus expiresAt={order.expiresAt} {...getOrderState(order.status, isPaid)} />
      <Text role="heading" style={[Typography.semiBold27_32, styles.centred, { color: theme.textPrimary }]}>
        {title}
      </Text>
      <Text style={[Typography.medium17_24, styles.centred, { color: theme.textSecondary }]}>{description}</Text>
      <View style={[styles.card, { backgroundColor: theme.surfaceOnElevation }]}>
        <OrderInfoRich
          title={t('order.amount')}
          value={`${amount} ${paid.name}`}
          tag={paid.tag}
          valueType="medium"
          copyMessage={isPayable ? t('order.info.notifications.amountCopiedSuccess') : undefined}
        />
        <OrderInfoRich
          title={t('order.address')}
          value={order.payinAddress}
          copyMessage={isPayable ? t('order.info.notifications.payAddressCopiedSuccess') : undefined}
        />
        <OrderInfoRich title={t('common.tx')} value={order.id} isTransactionInfo />
        <OrderInfoRich title={t('order.network')} value={labelOf({ name: capitalised(network), tag: paid.tag })} />
      </View>
      <View style={styles.lines}>
        {/* The buttons of a small screen may cover the last ones. */}
        <OrderInfoLine icon="arrowDown" label={t('order.youGet')} value={received && `~ ${received}`} />
        <OrderInfoLine icon="wallet" label={t('order.wallet')} value={wallet} />
        <OrderInfoLine
          icon="swap"
          label={t('order.exchangeRate')}
          value={rateLine(orderRateText(order.exchangeRate), paid, got)}
        />
        <OrderInfoLine
          icon="bolt"
          label={t('txPreview.blockchainFee')}
          value={withLabel(amountText(order.networkFee ?? '0'), got)}
        />
        <OrderInfoLine icon="arrowUp" label={t('order.youSend')} value={withLabel(amount, paid)} />
      </View>
    </View>
  );
}

/**
 * Picks the heading for an order that isn't payable. The order of the checks matters: the first
 * two deal with `initial` and with a status that has no group, so below them `group` is sure to
 * name one of the title and description texts.
 */
function headingOf({ status, error }: ChangellyTransaction, isPaid: boolean): [title: string, description: string] {
  const group = groupOf(status);
  // The exchange may still call an order initial after the user has paid. With the paid mark it
  // reads as pending; without it, the next line gives the plain deposit heading.
  if (group === 'initial' && isPaid) return [t('order.info.title.pending'), ''];
  if (!group || group === 'initial') return [t('order.deposit'), ''];
  // For a failure the exchange's own error replaces the description. If that is missing or empty,
  // `||` falls through to the standard text of the group.
  return [t(`order.info.title.${group}`), (group === 'failure' && error) || t(`order.info.description.${group}`)];
}

const styles = StyleSheet.create({
  column: { gap: 8 },
  centred: centredText,
  card: { gap: 16, marginTop: 8, padding: 20, borderRadius: 20 },
  lines: { gap: 12, marginTop: 8 },
});

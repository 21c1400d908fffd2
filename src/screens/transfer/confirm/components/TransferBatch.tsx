/*
 * Lays out an order of several messages: who asks, what leaves the wallet in total, who pays, the
 * fees, and a card for each message. totalsOf adds up the messages for the summary, while gainsOf
 * splits the transfer into shares, one per message, for the cards and the gas. Both start from the
 * same loaded transfer, so the summary and the cards describe the same order. Scrolling and the
 * button come from the caller and go straight through to the frame.
 */
import type { ComponentProps, ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import type { Address } from '@/ton/address';
import { JettonIcon } from '@/ui/assets/JettonIcon';
import { ItemCollapsible } from '@/ui/components/ItemCollapsible';
import { ItemGroup } from '@/ui/components/ItemGroup';
import { WImage } from '@/ui/components/WImage';
import { coinsText, feeText } from '@/ui/format/amountTexts';
import { coins } from '@/ui/logos/coins';
import { raisedTheme } from '@/ui/theme/raisedTheme';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { TokenText, useExtraCurrencyLines, useFiatText } from '@/ui/transfer/amounts';
import { ConfirmationFrame } from '@/ui/transfer/ConfirmationFrame';
import { FeeRow } from '@/ui/transfer/FeeLine';
import { FromRow } from '@/ui/transfer/parties';
import { Divided, Row, Rows } from '@/ui/transfer/rows';
import type { LoadedTransfer } from '../data/loadedTransfer';
import { gainsOf, gasOf, type Totals, totalsOf } from '../data/summary';
import { AppRequester } from './AppRequester';
import { MessageCard } from './MessageCard';
import { CallNotes, UnusualGasNote } from './notes';

/** More messages can't be counted at a glance. */
const FEW = 4;

/**
 * The cards aren't among the props taken from the frame, because they are built here from the
 * transfer.
 */
interface TransferBatchProps
  extends Pick<ComponentProps<typeof ConfirmationFrame>, 'button' | 'scroll' | 'onCardsEnd'> {
  transfer: LoadedTransfer;
}

/** An order of several messages. */
export function TransferBatch({ transfer, ...frame }: TransferBatchProps) {
  const { order, account, messages, fees } = transfer;
  const totals = totalsOf(messages);
  // Has to run parallel to the messages: the card at index 2 takes the share at index 2, without a
  // check that there is one.
  const shares = gainsOf(transfer);
  const cards = messages.map((message, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: a message is known by its position alone.
    <MessageCard key={index} message={message} shares={shares[index]!} sender={account.address} app={order.app} />
  ));
  // The row with the count appears only above FEW: four messages go without it, five get it.
  return (
    <ConfirmationFrame {...frame} cards={cards}>
      {order.app ? <AppRequester app={order.app} /> : null}
      <TotalsGroup totals={totals} sender={account.address}>
        {/* What it does is no amount, and its card may be the last of many. */}
        <CallNotes messages={messages} app={order.app} />
      </TotalsGroup>
      <Rows>
        <FromRow sender={account.address} />
      </Rows>
      <FeesCard fee={fees.value} gas={gasOf(shares)} />
      {messages.length > FEW ? (
        <Rows>
          <Row label={t('tx.batch')} value={t('tx.transactionCount', { count: messages.length })} />
        </Rows>
      ) : null}
    </ConfirmationFrame>
  );
}

/**
 * Half of it is the corner radius, which makes a square image of this size a circle.
 */
const ICON = 40;

/**
 * One line for coins, one for each jetton and one for each extra currency, then the notes passed
 * as children. The coins line is there even if the total is zero. Jettons are keyed by their
 * master, so the totals must hold each master once.
 */
function TotalsGroup({ totals, sender, children }: { totals: Totals; sender: Address; children: ReactNode }) {
  const theme = useTheme();
  const { isTestnet } = useNetwork();
  const fiat = useFiatText(totals.amount);
  const extras = useExtraCurrencyLines(totals.extraCurrency, sender);
  // The background gives the circle a visible shape where there is no image, as for a jetton
  // without content.
  const round = { width: ICON, height: ICON, borderRadius: ICON / 2, style: { backgroundColor: theme.divider } };
  return (
    <ItemGroup style={styles.totals}>
      <Total icon={<WImage requireSource={coins.reza} {...round} />} detail={fiat && `-${fiat}`}>
        {coinsText(totals.amount)}
      </Total>
      {totals.tokens.map((token) => (
        <Total
          key={token.master.toRawString()}
          icon={
            token.content ? (
              <JettonIcon jetton={token.content} size={ICON} theme={raisedTheme(theme)} isTestnet={isTestnet} />
            ) : (
              <WImage {...round} />
            )
          }
        >
          <TokenText token={token} />
        </Total>
      ))}
      {extras.map(({ id, image, text }) => (
        <Total key={id} icon={<WImage src={image} {...round} />}>
          {text}
        </Total>
      ))}
      {children}
    </ItemGroup>
  );
}

/**
 * Puts the minus sign in front itself, so children must come without one: "5 TON" is shown as "-5
 * TON". The detail line gets no sign here, which is why the fiat value above brings its own.
 */
function Total({ icon, detail, children }: { icon: ReactNode; detail?: string; children: ReactNode }) {
  const theme = useTheme();
  return (
    <View style={styles.total}>
      {icon}
      <View style={styles.fill}>
        <Text style={[Typography.semiBold20_28, { color: theme.textPrimary }]}>-{children}</Text>
        {detail ? <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>{detail}</Text> : null}
      </View>
    </View>
  );
}

/**
 * The folded card shows the sum, the unfolded one its parts. A fee of 5 and gas of 50 give 55 in
 * the title and two rows below; with no gas the title is 5 and only the fee row remains. Unusual
 * gas turns the sum red, so it is noticed while the card is still folded, and the note inside
 * explains it.
 */
function FeesCard({ fee, gas }: { fee: bigint; gas: ReturnType<typeof gasOf> }) {
  const theme = useTheme();
  // Converted from the sum, not added up from two converted parts, so it matches the amount above
  // it.
  const fiat = useFiatText(fee + gas.total);
  const secondary = [Typography.regular15_20, { color: theme.textSecondary }];
  const title = (
    <View style={styles.shrinks}>
      <Text style={secondary}>{t('transfer.feeTotalTitle')}</Text>
      <Text style={[Typography.regular17_24, { color: gas.unusual ? theme.accentRed : theme.textPrimary }]}>
        {feeText(fee + gas.total)}
      </Text>
      {fiat ? <Text style={secondary}>{fiat}</Text> : null}
    </View>
  );
  return (
    <ItemCollapsible titleComponent={title}>
      <Divided>
        <FeeRow label={t('transfer.feeTitle')} fee={fee} />
        {gas.total ? <FeeRow label={t('transfer.gasFee')} fee={gas.total} /> : null}
      </Divided>
      {gas.unusual ? <UnusualGasNote gas={gas.total} /> : null}
    </ItemCollapsible>
  );
}

/**
 * The texts of a total fill the width beside the icon, so a long amount wraps there and doesn't
 * push past the edge.
 */
const styles = StyleSheet.create({
  totals: { paddingHorizontal: 20, gap: 16 },
  total: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  fill: { flex: 1 },
  shrinks: { flexShrink: 1 },
});

/*
 * Takes the amount for an exchange, shows what it would bring and creates the order. The typed
 * text is the state, the requested amount is derived from it, and a hook fetches a quote for that
 * amount. As a quote can lag behind the typing, it is compared with the present amount before an
 * order is allowed. Once the order exists, the steps of the exchange are closed and the order's
 * screen takes their place.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';
import { useLeavingSignal } from '@/core/lifecycle/useLeavingSignal';
import { t } from '@/i18n/t';
import { closeWhenOnTop } from '@/navigation/closeWhenOnTop';
import { fragment, useParams } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import { RoundButton } from '@/ui/components/RoundButton';
import { Buttons, Content, SettingsScreen } from '@/ui/components/SettingsScreen';
import { useAction } from '@/ui/components/useAction';
import { LoadingNote } from '@/ui/feedback/WaitNote';
import { addSpaceSeparators } from '@/ui/format/digits';
import { Icon } from '@/ui/icons/Icon';
import { ChangellyBigLogo } from '@/ui/logos/drawings';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { AmountCard } from './components/AmountCard';
import { OrderInfoLine } from './components/OrderInfoLine';
import { editAmount, nudgedLimit, requestedAmount } from './data/amountField';
import type { ChangellyLimitError } from './data/client';
import { paidFace, rateLine, receivedFace, withLabel } from './data/coinFace';
import { amountText, rateText, receivedText } from './data/decimals';
import { useChangellyEstimate } from './data/useChangellyEstimate';
import { useCreateChangellyTransaction } from './data/useOrderActions';

/** The third step of an exchange: how much, and what that brings. It ends in the order. */
export const ChangellyCalculationFragment = fragment(ChangellyCalculationScreen);

function ChangellyCalculationScreen() {
  const { currencyTo, currencyFrom } = useParams<'ChangellyCalculation'>();
  const theme = useTheme();
  const navigation = useTypedNavigation();
  const leaving = useLeavingSignal();
  const createOrder = useCreateChangellyTransaction();
  // `isCreating` holds while the order is being made. It disables the button, which keeps a second
  // press from creating a second order.
  const [isCreating, run] = useAction();

  // Kept as text, so that half-typed numbers survive. Each edit goes through editAmount along with
  // the text before it and the quote's maximum.
  const [text, setText] = useState('');
  const amount = requestedAmount(text);
  const quote = useChangellyEstimate(currencyTo, currencyFrom.ticker, amount);
  // The quote says which amount it was made for. If the field reads 100 and the quote is still for
  // 10, the limit notice is held back and the button stays disabled.
  const isQuoted = quote.amount === amount;
  // No estimate, or an empty text for what arrives, shows as 0.
  const received = (quote.estimate && receivedText(quote.estimate.amountTo, quote.estimate.networkFee)) || '0';
  // An estimate that would bring 0 is treated as none: the rate and the fees go blank with it, and
  // the order can't be placed.
  const estimate = received === '0' ? undefined : quote.estimate;
  const [paid, got] = [paidFace(currencyFrom), receivedFace(currencyTo)];
  // The colour of the arrow's border, meant to match what lies behind the cards, so that the arrow
  // looks cut out of them.
  const behind = isIos ? theme.elevation : theme.backgroundPrimary;

  // Creates the order, then moves on to it. It ends early, without navigating, if there is nothing
  // to send, if no order came back or if the user has left in the meantime.
  const order = async () => {
    const { ticker: fromCurrency, blockchain: network } = currencyFrom;
    // The coin may come without a network and the field without an amount. The order needs both.
    if (!network || !amount) return;
    const changellyTransaction = await createOrder({ fromCurrency, toCurrency: currencyTo, network, amount });
    // The user can leave during the wait. The order then exists, but its screen isn't forced on
    // someone who has gone elsewhere.
    if (!changellyTransaction || leaving().aborted) return;
    // Popping comes before navigating: it clears the steps of the exchange, so going back from the
    // order doesn't return to this form, where the same order could be placed again.
    closeWhenOnTop(navigation.base, () => {
      navigation.popToTop();
      navigation.navigateChangellyOrder({ changellyTransaction, isAfterCreation: true });
    });
  };

  // Without an estimate the rate line is given NaN, from Number(undefined), and the fee lines are
  // given empty texts, so the formatters have to cope with both. The lines show that they are
  // loading for as long as a quote is being fetched.
  return (
    <SettingsScreen title={t('order.enterAmount')}>
      <Content contentContainerStyle={styles.content}>
        <View style={styles.cards}>
          <AmountCard
            label={t('order.give')}
            coin={paid}
            amount={text}
            onChange={(typed) => setText(editAmount(typed, text, quote.maximum))}
          >
            {isQuoted && quote.limitError ? <LimitNotice error={quote.limitError} /> : null}
          </AmountCard>
          <AmountCard label={t('order.get')} coin={got} amount={received}>
            <View style={[styles.arrow, { backgroundColor: theme.surfaceOnElevation, borderColor: behind }]}>
              <Icon name="arrowDown" size={20} color={theme.accent} />
            </View>
          </AmountCard>
        </View>
        <OrderInfoLine
          icon="swap"
          label={t('order.exchangeRate')}
          value={rateLine(rateText(Number(estimate?.rate)), paid, got)}
          isLoading={quote.isRunning}
        />
        <OrderInfoLine
          icon="bolt"
          label={t('txPreview.blockchainFee')}
          value={withLabel(amountText(estimate?.networkFee ?? ''), got)}
          isLoading={quote.isRunning}
        />
        <OrderInfoLine
          icon="percent"
          label={t('order.serviceFee')}
          value={withLabel(amountText(estimate?.fee ?? ''), got)}
          isLoading={quote.isRunning}
        />
        <View style={styles.partner}>
          <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>{t('order.poweredBy')}</Text>
          <ChangellyBigLogo width={88} height={20} color={theme.textSecondary} />
        </View>
      </Content>
      <Buttons>
        {quote.isRunning || isCreating ? <LoadingNote /> : null}
        <RoundButton
          title={t('order.continue')}
          disabled={!estimate || !isQuoted || isCreating}
          loading={isCreating}
          onPress={() => run(order)}
        />
      </Buttons>
    </SettingsScreen>
  );
}

function LimitNotice({ error }: { error: ChangellyLimitError }) {
  const theme = useTheme();
  // Comes from the error by way of nudgedLimit, which may give nothing. Then no notice is drawn.
  const limit = nudgedLimit(error);
  if (!limit) return null;
  // The separators are for reading alone, and this text doesn't go back into the field.
  const amount = addSpaceSeparators(limit);
  return (
    <Animated.View entering={FadeIn} exiting={FadeOut} style={styles.notice}>
      <Text role="alert" style={[Typography.regular13_18, { color: theme.accentRed }]}>
        {t(error.limitType === 'min' ? 'changelly.minimumAmount' : 'changelly.maximumAmount', { amount })}
      </Text>
    </Animated.View>
  );
}

/**
 * The arrow is placed from the top of the second card. It is 40 high and starts at -22, so its
 * middle lies at -2, the middle of the gap of 4 between the cards; a change to the gap or the size
 * has to move `top` too. The notice lies over the first card and lets touches through to what is
 * beneath it.
 */
const styles = StyleSheet.create({
  content: { gap: 12 },
  cards: { gap: 4, marginBottom: 8 },
  notice: { position: 'absolute', right: 16, bottom: 14, pointerEvents: 'none' },
  arrow: {
    position: 'absolute',
    top: -22,
    alignSelf: 'center',
    width: 40,
    height: 40,
    borderRadius: 20,
    borderWidth: 4,
    alignItems: 'center',
    justifyContent: 'center',
  },
  partner: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8, marginTop: 12 },
});

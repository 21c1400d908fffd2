/*
 * Runs one form for both directions: coins in for daROD, or daROD in for coins. The state holds
 * the text of both fields, and a reducer built from the pool's rates works out one from the other.
 * While the user types, the texts are tested for exceeding what is available. Pressing the button
 * runs the full check, and its verdict goes to `useSubmit`, which shows an alert, sets an error or
 * hands a message on to be signed.
 */
import { useState } from 'react';
import { Text } from 'react-native';
import type { ScreenAccount } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { fragment, useParams } from '@/navigation/fragment';
import { useAccountLite } from '@/sync/chain/accountLite';
import { useLiquidStaking } from '@/sync/staking/liquidPool';
import type { LiquidStakingStatus } from '@/ton/contracts/liquidPool';
import { numberText } from '@/ui/format/amountTexts';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { amountToInput } from '@/ui/format/inputAmount';
import { ValueComponent } from '@/ui/format/ValueComponent';
import { coins } from '@/ui/logos/coins';
import { depositValue, withdrawValue } from '../data/terms';
import { AmountCard, type Token } from '../form/components/AmountCard';
import { Fact, FactsCard, Fee } from '../form/components/FactsCard';
import { ForAccount, FormFrame } from '../form/components/FormFrame';
import { actionTitle } from '../form/data/actionTitle';
import {
  type LiquidStakingAmountState,
  liquidStakingAmountReducer,
  noLiquidAmounts,
  routeAmountText,
  validAmount,
  withBothAmounts,
} from '../form/data/amounts';
import { useSubmit } from '../form/data/useSubmit';
import { useWorthText } from '../form/data/useWorthText';
import { availableFor, checkLiquidForm, fieldErrorOf, type LiquidForm, maxFor } from './data/checkForm';
import { useShares } from './data/useShares';

/**
 * One field name picks the token, the text in the state and the type of the reducer's action, so
 * `tokens` must have an entry for each key of the state.
 */
type Field = keyof LiquidStakingAmountState;

const tokens: Record<Field, Token> = {
  ton: { symbol: NATIVE_DISPLAY_SYMBOL, name: 'The Open Network', picture: coins.reza },
  daRod: { symbol: 'daROD', name: 'Veskar Liquid Token', picture: coins.darod },
};

/** Gives REZA for the liquid pool's shares, or shares for a withdrawal. */
export const LiquidStakingTransferFragment = fragment(() => <ForAccount Form={LiquidStakingTransfer} />);

function LiquidStakingTransfer({ account: { address, isLedger } }: { account: ScreenAccount }) {
  const { action, amount: offered } = useParams<'LiquidStakingTransfer'>();
  const { isTestnet } = useNetwork();
  const balance = useAccountLite(address)?.balance;
  const status = useLiquidStaking();
  const shares = useShares(address);
  // Unread values stay undefined here and don't become zero, because the checks tell them apart:
  // an unread balance doesn't stop a message, while unread shares refuse a withdrawal.
  const form: LiquidForm = { action, owner: address, isLedger, isTestnet, balance, shares, terms: status?.extras };
  const isTopUp = action === 'top_up';
  const given: Field = isTopUp ? 'ton' : 'daRod';

  const { submit, error, clearError } = useSubmit({ action, isLedger });
  // Built anew on each render, so it works with the rates as last read. The withdrawal rate comes
  // first, the deposit rate second.
  const reduce = liquidStakingAmountReducer(status?.rateWithdraw, status?.rateDeposit, action);
  const filledWith = (amount: string) => reduce(noLiquidAmounts, { type: given, amount });
  // The function runs on the first render only, so the offered amount fills the field once and
  // later renders keep what the user has typed.
  const [typed, setTexts] = useState(() => filledWith(isTopUp ? routeAmountText(offered) : ''));
  // Derived on each render and not stored, since the rates may not have been read when the state
  // was filled.
  const texts = withBothAmounts(typed, reduce);
  // Taken from the coin side for both actions, so the two cards show the same worth. Undefined and
  // 0n both disable the button.
  const inCoins = validAmount(texts.ton);
  const worth = useWorthText(inCoins);
  const fieldError = fieldErrorOf(form, texts);
  // The pool refuses a message with fees other than its own.
  const isRead = !!status && (isTopUp || shares !== undefined);
  // Each edit drops the last refusal, which was about the former amount.
  const show = (next: LiquidStakingAmountState) => {
    setTexts(next);
    clearError();
  };
  // A top-up holds back one deposit fee and two withdrawal fees. With fees of 1 each, a balance of
  // 10 fills in 7, and a balance of 3 leaves the field as it is, because nothing remains.
  const onMax = () => {
    const most = maxFor(form);
    if (most) show(filledWith(amountToInput(most)));
  };
  const card = (type: Field) => ({
    token: tokens[type],
    symbol: tokens[type].symbol,
    text: texts[type],
    onType: (amount: string) => show(reduce(texts, { type, amount })),
    // Focusing either field while one of them reads exactly "0" empties both, so the user needn't
    // delete the zero. An error stays, as this doesn't go through `show`.
    onFocus: () => (texts.ton === '0' || texts.daRod === '0') && setTexts(noLiquidAmounts),
    worth,
    isWrong: error !== undefined,
  });

  // Top-ups wait for the pool's status alone, withdrawals for the owner's shares too.
  return (
    <FormFrame
      title={actionTitle(action)}
      button={{
        title: t('common.continue'),
        disabled: fieldError !== undefined || !inCoins || !isRead,
        loading: !isRead,
        onPress: () => submit(checkLiquidForm(form, texts)),
      }}
    >
      <AmountCard {...card(given)} error={fieldError} refusal={error} balance={{ amount: availableFor(form), onMax }} />
      <AmountCard {...card(isTopUp ? 'daRod' : 'ton')} />
      <RateAndFee isTopUp={isTopUp} status={status ?? undefined} />
    </FormFrame>
  );
}

function RateAndFee({ isTopUp, status }: { isTopUp: boolean; status: LiquidStakingStatus | undefined }) {
  // The rate reads as what one given token brings, so the pair of symbols turns round together
  // with the choice between `rateDeposit` and `rateWithdraw`.
  const [given, received] = isTopUp ? [tokens.ton, tokens.daRod] : [tokens.daRod, tokens.ton];
  const rate = status && (
    <Text>
      {`1 ${given.symbol} = `}
      <ValueComponent value={isTopUp ? status.rateDeposit : status.rateWithdraw} suffix={` ${received.symbol}`} />
    </Text>
  );
  // Undefined until the status has been read, unlike the description below, which calls
  // `depositValue` even without terms.
  const fee = status && (isTopUp ? depositValue : withdrawValue)(status.extras);
  const description = isTopUp
    ? t('products.staking.info.depositFeeDescription', { amount: numberText(depositValue(status?.extras)) })
    : t('products.staking.info.withdrawFeeDescription');
  return (
    <FactsCard>
      <Fact title={t('products.staking.pools.rateTitle')} value={rate} />
      <Fee
        title={t(isTopUp ? 'products.staking.info.depositFee' : 'products.staking.info.withdrawFee')}
        about={{ description }}
        amount={fee}
      />
    </FactsCard>
  );
}

/*
 * One form serves the three actions on a pool, chosen by the route: top_up, withdraw and
 * withdraw_ready. Balance, terms and membership are gathered into a NominatorForm, from which the
 * functions of checkForm work out what is available, the maximum and the verdict. The typed text
 * is the form's own state, and the amount, its worth and the estimate are derived from it on each
 * render. Pressing the button hands the verdict to useSubmit, whose error comes back to the amount
 * card.
 */
import { useState } from 'react';
import type { ScreenAccount } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { fragment, useParams } from '@/navigation/fragment';
import { lastBlock } from '@/sync/blocks/lastBlock';
import { useAccountLite } from '@/sync/chain/accountLite';
import {
  fetchStakingMemberQueryFn,
  stakingPoolMemberQuery,
  useStakingPoolMember,
  useStakingPoolParams,
  useStakingPoolStatus,
} from '@/sync/staking/nominatorPool';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { amountToInput } from '@/ui/format/inputAmount';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { StakingCycle } from '../components/StakingCycle';
import type { Payout } from '../data/payouts';
import { withdrawValue } from '../data/terms';
import { useExpectedApy } from '../data/yields';
import { AmountCard } from '../form/components/AmountCard';
import { StakingCalcComponent } from '../form/components/estimates';
import { FactsCard, Fee } from '../form/components/FactsCard';
import { ForAccount, FormFrame } from '../form/components/FormFrame';
import { actionTitle } from '../form/data/actionTitle';
import { routeAmountText, typedAmount, validAmount } from '../form/data/amounts';
import { useSubmit } from '../form/data/useSubmit';
import { useWorthText } from '../form/data/useWorthText';
import { PoolTransactionInfo } from './components/PoolTransactionInfo';
import { availableFor, checkNominatorForm, maxFor, type NominatorForm } from './data/checkForm';

/** Tops up a stake in a nominator pool, asks for it back, or takes what is ready. */
export const StakingTransferFragment = fragment(() => <ForAccount Form={StakingTransfer} />);

function StakingTransfer({ account: { address, isLedger } }: { account: ScreenAccount }) {
  const theme = useTheme();
  const { target, action, amount: offered } = useParams<'StakingTransfer'>();
  const network = useNetwork();
  const { isTestnet } = network;
  const balance = useAccountLite(address)?.balance;
  const terms = useStakingPoolParams(target);
  const status = useStakingPoolStatus(target);
  const member = useStakingPoolMember(target, address);
  const apy = useExpectedApy(target);
  const form: NominatorForm = { action, target, isLedger, isTestnet, balance, terms, member };

  // The route's amount is just the starting text. The initialiser runs on the first render, so a
  // later change of the parameter doesn't overwrite what has been typed.
  const [text, setText] = useState(() => routeAmountText(offered));
  // Undefined when the text is no valid amount. The estimate is then left out, and the check on
  // submit refuses the text.
  const amount = validAmount(text);
  const payout: Payout = {
    owner: address,
    network,
    offer: stakingPoolMemberQuery(target, address, network).queryKey,
    // What has been collected meanwhile, the pool would take out of the stake.
    async isDue() {
      // Reads the membership at the latest block and doesn't rely on the member already on screen,
      // which may be older. With 5 coins asked for and 3 still ready the answer is false, as it is
      // for a missing member or an amount of zero.
      const latest = await fetchStakingMemberQueryFn(target, address, network, await lastBlock(network));
      return !!latest && !!amount && latest.withdraw >= amount;
    },
  };
  // The payout goes along with withdraw_ready alone, because isDue compares the amount with the
  // ready sum, which says nothing about a top-up or a request for staked coins.
  const { submit, error, clearError } = useSubmit({
    action,
    isLedger,
    payout: action === 'withdraw_ready' ? payout : undefined,
  });
  const worth = useWorthText(amount);
  // Undefined means not read yet, null means read and absent, so a pool that names no terms
  // doesn't block the button. A top-up doesn't wait for the member, since its check draws on the
  // balance and the terms.
  const isUnread = terms === undefined || (action !== 'top_up' && member === undefined);
  // Typing and the maximum both go through here, because an error belongs to the text it was
  // raised for and has to go when that text changes.
  const show = (next: string) => {
    setText(next);
    clearError();
  };
  // Does nothing when there is nothing to take, so the text typed so far stays.
  const onMax = () => {
    const most = maxFor(form);
    if (most) show(amountToInput(most));
  };

  return (
    <FormFrame
      title={actionTitle(action)}
      button={{
        title: t('common.continue'),
        disabled: isUnread,
        loading: isUnread,
        // Checked on the press and not on each keystroke, so a half-typed amount isn't refused.
        // The check gets the raw text and parses it again itself.
        onPress: () => submit(checkNominatorForm(form, text)),
      }}
    >
      <AmountCard
        symbol={NATIVE_DISPLAY_SYMBOL}
        text={text}
        onType={(typed) => show(typedAmount(typed, text))}
        onFocus={() => text === '0' && setText('')}
        worth={worth}
        isWrong={error !== undefined}
        refusal={error}
        balance={{ amount: availableFor(form), onMax }}
      />
      {action === 'top_up' && terms && amount !== undefined ? (
        <>
          <StakingCalcComponent amount={amount} apy={apy} fee={terms.poolFee} member={member} />
          <PoolTransactionInfo pool={target} params={terms} />
        </>
      ) : null}
      {action === 'top_up' ? null : (
        <FactsCard>
          <Fee
            title={t('products.staking.info.withdrawFee')}
            about={{
              title: t('products.staking.info.withdrawCompleteFee'),
              description: t('products.staking.info.withdrawFeeDescription'),
            }}
            amount={terms === undefined ? undefined : withdrawValue(terms)}
          />
        </FactsCard>
      )}
      {action === 'withdraw' && status ? (
        <StakingCycle
          stakeUntil={status.proxyStakeUntil}
          locked={status.locked}
          withdraw
          style={{ backgroundColor: theme.surfaceOnElevation }}
        />
      ) : null}
    </FormFrame>
  );
}

/*
 * Turns a typed amount into an order to the USDe vault, for a deposit or for unstaking. The action
 * decides which token is given. That field's text is what is checked and sent, and the other field
 * is tied to it through the rate. The balance, the errors and the verdict are worked out from one
 * form object, which is built anew on each render, and the verdict goes to the shared submit hook.
 */
import { useState } from 'react';
import type { ScreenAccount } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { fragment, useParams } from '@/navigation/fragment';
import { useEthena } from '@/sync/prices/usde';
import { useLiquidUSDeStakingRate, useUSDeAssetsShares } from '@/sync/staking/usdeStake';
import { amountToInput } from '@/ui/format/inputAmount';
import { coins } from '@/ui/logos/coins';
import { AmountCard } from '../form/components/AmountCard';
import { ForAccount, FormFrame } from '../form/components/FormFrame';
import { actionTitle } from '../form/data/actionTitle';
import {
  type LiquidUSDeAmountState,
  liquidUSDeAmountReducer,
  noUSDeAmounts,
  typedAmount,
  withBothAmounts,
} from '../form/data/amounts';
import { useSubmit } from '../form/data/useSubmit';
import { useWorthText } from '../form/data/useWorthText';
import { availableFor, checkUSDeForm, decimalsOf, dollarsOf, fieldErrorOf, type USDeForm } from './data/checkForm';

type Field = keyof LiquidUSDeAmountState;

/**
 * `hint` is the key of the token in the owner's assets. The literal types let it index them
 * without a cast.
 */
const tokens = {
  usde: { symbol: 'USDe', picture: coins.usde, hint: 'usdeHint' },
  tsUsde: { symbol: 'tsUSDe', picture: coins.tsusde, hint: 'tsUsdeHint' },
} as const;

/** Gives USDe for the vault's shares, or shares for USDe under a time lock. */
export const LiquidUSDeStakingTransferFragment = fragment(() => <ForAccount Form={LiquidUSDeStakingTransfer} />);

function LiquidUSDeStakingTransfer({ account: { address, isLedger } }: { account: ScreenAccount }) {
  const { action, amount: offered } = useParams<'LiquidUSDeStakingTransfer'>();
  const { isTestnet } = useNetwork();
  const ethena = useEthena();
  const assets = useUSDeAssetsShares(address);
  const rate = useLiquidUSDeStakingRate();
  // The field whose token leaves the wallet. A deposit gives USDe, and unstaking gives tsUSDe.
  const given: Field = action === 'deposit' ? 'usde' : 'tsUsde';
  // Null and undefined mean different things from here on: null counts as a known balance of 0n,
  // while undefined keeps the button loading.
  const source = assets === null ? null : assets?.[tokens[given].hint];
  const form: USDeForm = { action, owner: address, isTestnet, ethena, source };
  const available = availableFor(form);
  const decimals = decimalsOf(form);

  const { submit } = useSubmit({ action, isLedger, isTracked: isLedger });
  const reduce = liquidUSDeAmountReducer(rate);
  const filledWith = (amount: string) => reduce(noUSDeAmounts, { type: given, amount });
  // Runs on the first render alone, with the rate known by then. A later change of the offered
  // amount doesn't reach the fields.
  const [typed, setTexts] = useState(() => filledWith(typedAmount(offered ?? '', undefined, decimals)));
  // The stored texts are gone over again with the reducer of the present rate, as the rate may
  // have come after they were stored. The cards and the checks read this result, not the state.
  const texts = withBothAmounts(typed, reduce);
  // Reckoned from the given field and shown on both cards: 10 tsUSDe at a rate of 1.2 stand as 12
  // dollars on either.
  const worth = useWorthText(dollarsOf(form, texts[given], rate), 1);
  const fieldError = fieldErrorOf(form, texts[given]);
  // A balance of 0n is known and is filled in too. Only an unread one does nothing.
  const onMax = () => available !== undefined && setTexts(filledWith(amountToInput(available, decimals)));
  const card = (type: Field) => {
    const { symbol, picture, hint } = tokens[type];
    const onType = (amount: string) => setTexts(reduce(texts, { type, amount }));
    return { token: { symbol, picture, name: assets?.[hint]?.jetton.name }, symbol, text: texts[type], onType, worth };
  };

  return (
    <FormFrame
      title={actionTitle(action)}
      button={{
        title: t('common.continue'),
        disabled: fieldError !== undefined || available === undefined,
        loading: available === undefined,
        // An empty field shows no error and leaves the button enabled, so it is judged here. The
        // comparison with the balance is made by fieldErrorOf, through `disabled`, and not by
        // checkUSDeForm.
        onPress: () => submit(checkUSDeForm(form, texts[given])),
      }}
    >
      <AmountCard {...card(given)} error={fieldError} balance={{ amount: available, decimals, onMax }} />
      <AmountCard {...card(given === 'usde' ? 'tsUsde' : 'usde')} />
    </FormFrame>
  );
}

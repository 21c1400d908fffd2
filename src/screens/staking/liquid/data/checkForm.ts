import { t } from '@/i18n/t';
import type { LiquidStakingTransferParams } from '@/navigation/params/staking';
import { liquidPoolKey } from '@/sync/staking/liquidPool';
import type { Address } from '@/ton/address';
import { toNano } from '@/ton/coins';
import { liquidBody, storeLiquidDeposit, storeLiquidWithdraw } from '@/ton/contracts/liquidPool';
import type { PoolTerms } from '@/ton/contracts/nominatorPool';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { depositValue, withdrawValue } from '../../data/terms';
import { type LiquidStakingAmountState, validAmount } from '../../form/data/amounts';
import {
  belowMinimum,
  invalidAmount,
  notEnoughStaked,
  type Payer,
  unaffordable,
  type Verdict,
  zeroCoins,
} from '../../form/data/verdict';

/** What the form of the liquid pool knows. What hasn't been read is undefined. */
export interface LiquidForm extends Payer, Pick<LiquidStakingTransferParams, 'action'> {
  owner: Address;
  isTestnet: boolean;
  terms: PoolTerms | undefined;
  /** The daROD that the owner holds. */
  shares: bigint | undefined;
}

/** Of the token that is given. */
export const availableFor = ({ action, balance, shares }: LiquidForm): bigint | undefined =>
  action === 'top_up' ? balance : shares;

/** Undefined if there is nothing to take. A top-up leaves the wallet enough for itself and both messages of a withdrawal. */
export function maxFor(form: LiquidForm): bigint | undefined {
  const kept = form.action === 'top_up' ? depositValue(form.terms) + 2n * withdrawValue(form.terms) : 0n;
  const most = (availableFor(form) ?? 0n) - kept;
  return most > 0n ? most : undefined;
}

/** Stands under the first field while the user types. */
export function fieldErrorOf(form: LiquidForm, { ton, daRod }: LiquidStakingAmountState): string | undefined {
  const available = availableFor(form);
  const [text, symbol] = form.action === 'top_up' ? [ton, NATIVE_DISPLAY_SYMBOL] : [daRod, 'daROD'];
  const isTooMuch = validAmount(ton) && available !== undefined && (validAmount(text) ?? 0n) > available;
  return isTooMuch ? t('transfer.error.notEnoughJettons', { symbol }) : undefined;
}

export function checkLiquidForm(form: LiquidForm, texts: LiquidStakingAmountState): Verdict {
  const { owner, terms, isLedger } = form;
  const target = liquidPoolKey(form);
  const [coins, shares] = [validAmount(texts.ton), validAmount(texts.daRod)];
  if (coins === undefined || shares === undefined || coins < 0n || shares < 0n) return invalidAmount();

  if (form.action === 'top_up') {
    const minimum = (terms?.minStake ?? toNano('1')) + depositValue(terms);
    if (coins < minimum) return belowMinimum(minimum);
    // The pool takes its fee out of the value, also where a hardware wallet signs a comment, which names no amount.
    const value = coins + depositValue(terms);
    const body = liquidBody(storeLiquidDeposit(0, coins, owner));
    const refusal = unaffordable(value, form, true) ?? (shares === 0n && !isLedger ? zeroCoins() : null);
    return refusal ?? { message: { target, value, body, comment: 'Deposit' } };
  }

  if (!form.shares || shares > form.shares) return notEnoughStaked();
  const value = withdrawValue(terms);
  const body = liquidBody(storeLiquidWithdraw(0, shares, owner));
  // The comment takes all that the owner holds.
  const comment = shares === form.shares ? 'Withdraw' : undefined;
  const refusal = unaffordable(value, form, false) ?? (shares === 0n || value === 0n ? zeroCoins() : null);
  return refusal ?? { message: { target, value, body, comment } };
}

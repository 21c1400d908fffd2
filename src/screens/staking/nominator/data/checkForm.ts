/*
 * Decides whether a pool form may be sent, and as what. The ceiling comes from availableFor, and
 * checkNominatorForm turns the typed text into either a refusal or a message with target, value
 * and body. Nothing is fetched here: the caller passes in what it has read. For a top-up the
 * amount is the message's value, while for a withdrawal the amount goes into the body and the
 * value comes from the pool's terms.
 */
import { t } from '@/i18n/t';
import type { StakingTransferParams } from '@/navigation/params/staking';
import { parseAddress } from '@/ton/address';
import { toNano } from '@/ton/coins';
import {
  createAddStakeCommand,
  createWithdrawStakeCell,
  type PoolPosition,
  type PoolTerms,
} from '@/ton/contracts/nominatorPool';
import { withdrawable } from '../../data/position';
import { minimumTopUp, withdrawValue } from '../../data/terms';
import { validAmount } from '../../form/data/amounts';
import {
  belowMinimum,
  invalidAmount,
  notEnoughStaked,
  type Payer,
  unaffordable,
  type Verdict,
  zeroCoins,
} from '../../form/data/verdict';

/** What the form of a nominator pool knows. What hasn't been read is undefined. */
export interface NominatorForm extends Payer, Pick<StakingTransferParams, 'action' | 'target'> {
  isTestnet: boolean;
  /** Null for a pool that names none. */
  terms: PoolTerms | null | undefined;
  member: PoolPosition | null | undefined;
}

/**
 * Used for each fee that the terms leave out or give as zero.
 */
const USUAL_FEE = toNano('0.1');

/** What the action can draw on. */
export function availableFor({ action, balance, member }: NominatorForm): bigint | undefined {
  if (action === 'top_up') return balance;
  // Unread stays undefined, so it isn't mistaken for nothing. A null member has been read, and its
  // ready sum counts as 0n.
  if (member === undefined) return undefined;
  return action === 'withdraw' ? withdrawable(member) : (member?.withdraw ?? 0n);
}

/** Undefined if there is nothing to take. A top-up leaves the wallet enough for both messages of a withdrawal. */
export function maxFor(form: NominatorForm): bigint | undefined {
  const fees = (form.terms?.withdrawFee || USUAL_FEE) + (form.terms?.receiptPrice || USUAL_FEE);
  // Without terms the fees are 0.1 + 0.1 = 0.2, so a top-up holds back 0.4: a balance of 10 offers
  // 9.6, and one of 0.3 offers nothing. Withdrawals hold nothing back, as their fees don't come
  // out of the stake.
  const most = (availableFor(form) ?? 0n) - (form.action === 'top_up' ? 2n * fees : 0n);
  return most > 0n ? most : undefined;
}

export function checkNominatorForm(form: NominatorForm, text: string): Verdict {
  const { action, terms, isTestnet } = form;
  const target = parseAddress(form.target ?? '')?.toString({ testOnly: isTestnet });
  if (!target) return { alert: t('transfer.error.invalidAddress') };
  const amount = validAmount(text);
  if (amount === undefined || amount < 0n) return invalidAmount();

  if (action === 'top_up') {
    // Terms that are missing, or that name no minimum stake, fall back to a fixed minimum for the
    // network.
    const minimum = terms?.minStake ? minimumTopUp(terms) : toNano(isTestnet ? '10.2' : '50');
    if (amount < minimum) return belowMinimum(minimum);
    return unaffordable(amount, form, true) ?? { message: { target, value: amount, body: createAddStakeCommand() } };
  }

  const available = availableFor(form);
  // Comes before the check for zero, so with nothing available even a typed 0 is refused as not
  // enough.
  if (!available || amount > available) return notEnoughStaked();
  // The pool reads 0 as "everything".
  if (amount === 0n) return zeroCoins();
  // Asking for all 50 of 50 sends 0n, and asking for 49 sends 49. A ready sum keeps its figure
  // even when taken whole, since 0 would ask for the stake as well.
  const body = createWithdrawStakeCell(action === 'withdraw' && amount === available ? 0n : amount);
  const value = withdrawValue(terms);
  if (value === 0n && !form.isLedger) return zeroCoins();
  return unaffordable(value, form, false) ?? { message: { target, value, body } };
}

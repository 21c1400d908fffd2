import { fromBnWithDecimals, parseAmountToBn } from '@/core/money/amounts';
import { overRate, timesRate, USDE_DECIMALS } from '@/sync/staking/rates';
import { amountToInput, formatInputAmount } from '@/ui/format/inputAmount';

/** A field's amount in smallest units: 0 for an empty one, undefined for a text that is no amount. */
export function validAmount(text: string, decimals = 9): bigint | undefined {
  try {
    return parseAmountToBn(text, decimals);
  } catch {
    return undefined;
  }
}

/** What a field shows after a keystroke. */
export const typedAmount = (text: string, previous?: string, decimals = 9): string =>
  formatInputAmount(text, decimals, { skipFormattingDecimals: true }, previous);

/** A route's nanotons as a field shows them. */
export const routeAmountText = (amount: string | undefined): string =>
  amount && /^\d+$/.test(amount) ? typedAmount(fromBnWithDecimals(amount)) : '';

/** A form's two fields, with the empty one filled in if it had to wait for the rate. */
export function withBothAmounts<Field extends string>(
  texts: Record<Field, string>,
  reduce: (state: Record<Field, string>, edit: { type: Field; amount: string }) => Record<Field, string>,
): Record<Field, string> {
  const fields = Object.keys(texts) as Field[];
  const type = fields.find((field) => texts[field] !== '');
  if (!type || fields.every((field) => texts[field] !== '')) return texts;
  const amount = texts[type];
  return { ...reduce({ ...texts, [type]: '' }, { type, amount }), [type]: amount };
}

const isNumber = (text: string) => /\p{Nd}/u.test(text);

export interface LiquidStakingAmountState {
  ton: string;
  daRod: string;
}

export interface LiquidStakingAmountAction {
  type: keyof LiquidStakingAmountState;
  amount: string;
}

export const noLiquidAmounts: LiquidStakingAmountState = { ton: '', daRod: '' };

/** Each rate says what one of the given token brings, in billionths. Without it the field that isn't typed into is empty. */
export const liquidStakingAmountReducer =
  (rateWithdraw: bigint | undefined, rateDeposit: bigint | undefined, mode: 'withdraw' | 'top_up') =>
  (state: LiquidStakingAmountState, { type, amount }: LiquidStakingAmountAction): LiquidStakingAmountState => {
    if (amount === '') return noLiquidAmounts;
    const text = typedAmount(amount, state[type]);
    const value = validAmount(text);
    if (!isNumber(amount) || value === undefined || text === state[type]) return state;
    const [given, rate] = mode === 'withdraw' ? ['daRod', rateWithdraw] : ['ton', rateDeposit];
    const other = rate === undefined ? undefined : (type === given ? timesRate : overRate)(value, rate);
    const otherText = other === undefined ? '' : amountToInput(other);
    return type === 'ton' ? { ton: text, daRod: otherText } : { ton: otherText, daRod: text };
  };

export interface LiquidUSDeAmountState {
  usde: string;
  tsUsde: string;
}

export interface LiquidUSDeAmountAction {
  type: keyof LiquidUSDeAmountState;
  amount: string;
}

export const noUSDeAmounts: LiquidUSDeAmountState = { usde: '', tsUsde: '' };

/** The other field is worked out to so many places, and then cut. */
const EXACT_DECIMALS = 18;

/** `rate` is USDe for one tsUSDe. Without it the field that isn't typed into is empty. */
export function reduceLiquidUSDeAmount(
  state: LiquidUSDeAmountState,
  { type, amount }: LiquidUSDeAmountAction,
  rate: number | undefined,
): LiquidUSDeAmountState {
  if (amount === '') return noUSDeAmounts;
  const text = typedAmount(amount, state[type], USDE_DECIMALS);
  if (text === state[type]) return state;
  const exact = typedAmount(amount, state[type], EXACT_DECIMALS);
  const value = isNumber(amount) ? validAmount(exact, EXACT_DECIMALS) : undefined;
  const other =
    value === undefined || rate === undefined
      ? undefined
      : (type === 'usde' ? overRate : timesRate)(value, rate, 'cut');
  const otherText =
    other === undefined ? '' : typedAmount(fromBnWithDecimals(other, EXACT_DECIMALS), undefined, USDE_DECIMALS);
  return type === 'usde' ? { usde: text, tsUsde: otherText } : { usde: otherText, tsUsde: text };
}

export const liquidUSDeAmountReducer =
  (rate: number | undefined) => (state: LiquidUSDeAmountState, action: LiquidUSDeAmountAction) =>
    reduceLiquidUSDeAmount(state, action, rate);

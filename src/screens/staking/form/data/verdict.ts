import { t } from '@/i18n/t';
import { numberText } from '@/ui/format/amountTexts';
import type { StakingMessage } from '../../data/handOnOrder';

/** What "Continue" comes to: an alert, an error under the field, or a message to sign. */
export type Verdict = { alert: string } | { error: string } | { message: StakingMessage };

export const invalidAmount = (): Verdict => ({ alert: t('transfer.error.invalidAmount') });

export const zeroCoins = (): Verdict => ({ alert: t('transfer.error.zeroCoins') });

export const notEnoughStaked = (): Verdict => ({ error: t('products.staking.transfer.notEnoughStaked') });

export const belowMinimum = (minimum: bigint): Verdict => ({
  error: t('products.staking.minAmountWarning', { minAmount: numberText(minimum) }),
});

export interface Payer {
  isLedger: boolean;
  /** The wallet's own nanotons. Undefined until they have been read. */
  balance: bigint | undefined;
}

/** Null if the wallet can pay the value, and where that is left to the screen that signs. */
export function unaffordable(value: bigint, { isLedger, balance }: Payer, isTopUp: boolean): Verdict | null {
  if (isLedger || balance === undefined || value < balance) return null;
  return {
    error: isTopUp
      ? t('transfer.error.notEnoughCoins')
      : t('products.staking.transfer.notEnoughCoinsFee', { amount: numberText(value) }),
  };
}

import { type ReactNode, useState } from 'react';
import { fromBnWithDecimals } from '@/core/money/amounts';
import { t } from '@/i18n/t';
import { typedAmount, validAmount } from '../data/amounts';
import { useWorthText } from '../data/useWorthText';
import { AmountCard } from './AmountCard';
import { FormFrame } from './FormFrame';

const MOST_WHOLE_DIGITS = 10;

interface CalculatorProps {
  symbol: string;
  /** Of one whole unit. That of REZA when absent. */
  priceUSD?: number;
  /** What is staked already, in billionths. The field starts from it, and doesn't follow it. */
  balance: bigint | undefined;
  estimate: (amount: bigint) => ReactNode;
  /** Absent while the pool takes nothing from this account. */
  onTopUp: ((text: string) => void) | undefined;
}

/** A field, and what its amount would earn. */
export function Calculator({ symbol, priceUSD, balance, estimate, onTopUp }: CalculatorProps) {
  const [text, setText] = useState(() => (balance ? typedAmount(fromBnWithDecimals(balance), undefined, 2) : ''));
  const amount = validAmount(text);
  const worth = useWorthText(amount, priceUSD);
  const type = (typed: string) => {
    const next = typedAmount(typed, text);
    if (next.replace(/\s|[.,].*/g, '').length <= MOST_WHOLE_DIGITS) setText(next);
  };
  return (
    <FormFrame
      title={t('products.staking.calc.text')}
      button={{ title: t('products.staking.calc.goToTopUp'), disabled: !onTopUp, onPress: () => onTopUp?.(text) }}
    >
      <AmountCard symbol={symbol} text={text} onType={type} worth={worth} balance={{ amount: balance }} />
      {amount === undefined ? null : estimate(amount)}
    </FormFrame>
  );
}

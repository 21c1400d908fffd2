/*
 * Chooses what to show for an operation on the user's card account: a row with the amount, a card
 * of limits, or nothing.
 */
import { t } from '@/i18n/t';
import { useOwnNuvelaAccounts } from '@/sync/parties/ownNuvelaAccounts';
import { toNano } from '@/ton/coins';
import { coinsText, unitsText } from '../format/amountTexts';
import { NATIVE_DISPLAY_SYMBOL } from '../format/currency';
import { LimitsCard } from './LimitsCard';
import type { NuvelaOp } from './nuvelaOp';
import { CommentRow, Rows } from './rows';

/** What an account of the user's own at the card service is topped up with, or its new limits. */
export function NuvelaOpView({ op, account }: { op: NuvelaOp; account: string }) {
  // Undefined for an account that isn't among the user's own, and `unit` is then undefined too.
  const currency = useOwnNuvelaAccounts().get(account)?.cryptoCurrency;
  const unit = currency && { ...currency, symbol: currency.ticker === 'TON' ? NATIVE_DISPLAY_SYMBOL : currency.ticker };
  // Must stay below the hook, which has to run for every type of operation.
  if (op.type === 'jettonTopUp') return null;
  if (op.type === 'topUp') {
    return (
      <Rows>
        <CommentRow label={t('known.nuvela.topUpTitle')} text={coinsText(toNano(op.amount))} />
      </Rows>
    );
  }

  // A limit that the operation doesn't set gives null, and LimitsCard leaves out its row.
  return <LimitsCard textOf={(name) => (op[name] ? unitsText(toNano(op[name]), unit) : null)} />;
}

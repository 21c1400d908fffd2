import { t } from '@/i18n/t';
import type { ContractInfo } from '@/sync/parties/contractInfo';
import { toNano } from '@/ton/coins';
import { coinsText, unitsText } from '../format/amountTexts';
import { NATIVE_DISPLAY_SYMBOL } from '../format/currency';
import { LimitsCard } from './LimitsCard';
import type { NuvelaOp } from './nuvelaOp';
import { CommentRow, Rows } from './rows';

/** What a card account is topped up with, or its new limits. */
export function NuvelaOpView({ op, targetKind }: { op: NuvelaOp; targetKind?: ContractInfo['kind'] }) {
  if (op.type === 'jettonTopUp') return null;
  if (op.type === 'topUp') {
    return (
      <Rows>
        <CommentRow label={t('known.nuvela.topUpTitle')} text={coinsText(toNano(op.amount))} />
      </Rows>
    );
  }

  const unit = targetKind === 'jetton-card' ? { decimals: 6, symbol: 'USDT' } : { symbol: NATIVE_DISPLAY_SYMBOL };
  return <LimitsCard textOf={(name) => (op[name] ? unitsText(toNano(op[name]), unit) : null)} />;
}

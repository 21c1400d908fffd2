import { t } from '@/i18n/t';
import { worthOfShares } from '@/sync/staking/rates';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { coins } from '@/ui/logos/coins';
import { ShareCard } from '../../components/ShareCard';

interface LiquidStakingMemberProps {
  /** daROD, in billionths. Undefined while it isn't known. */
  balance: bigint | undefined;
  /** Nanotons for one daROD. Undefined while it isn't known. */
  rateWithdraw: bigint | undefined;
}

/** A member's shares of the liquid pool. */
export const LiquidStakingMember = ({ balance, rateWithdraw }: LiquidStakingMemberProps) => (
  <ShareCard
    picture={coins.darod}
    symbol="daROD"
    name="Veskar Liquid Token"
    amount={balance}
    worth={{ amount: worthOfShares(balance, rateWithdraw) }}
    rate={{ value: rateWithdraw, symbol: NATIVE_DISPLAY_SYMBOL, precision: 9 }}
    description={t('products.staking.pools.liquidDescription')}
  />
);

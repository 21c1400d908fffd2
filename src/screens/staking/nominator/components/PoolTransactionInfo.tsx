/*
 * Lays out a pool's conditions on two cards: what it yields, how often and from what deposit, then
 * what it costs. The figures are computed from the given params, except the yield, which is read
 * by the pool's key. The withdrawal's value appears twice, because asking for the stake and
 * collecting it are separate messages that carry the same value.
 */
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import type { StakingPoolParams } from '@/ton/contracts/nominatorPool';
import { numberText } from '@/ui/format/amountTexts';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { ValueComponent } from '@/ui/format/ValueComponent';
import { feePercent, netApy } from '../../data/apyText';
import { depositValue, minimumTopUp, withdrawValue } from '../../data/terms';
import { usePoolApy } from '../../data/yields';
import { Fact, FactsCard, Fee } from '../../form/components/FactsCard';

/** A nominator pool's terms, and what each message to it costs. */
export function PoolTransactionInfo({ pool, params }: { pool: string; params: StakingPoolParams }) {
  const { isTestnet } = useNetwork();
  // The yield after the pool's own fee. While it is undefined its row is left out, and a known 4.5
  // reads "4.500%".
  const apy = netApy(usePoolApy(pool), params.poolFee);
  // The row for this is dropped on testnet, and also where the fee comes out empty or zero.
  const fee = feePercent(params.poolFee);
  // Used both as the row's amount and inside its explanation, so the two can't disagree.
  const deposit = depositValue(params);
  const withdraw = withdrawValue(params);
  return (
    <>
      <FactsCard>
        {apy === undefined ? null : <Fact title={t('products.staking.info.rateTitle')} value={`${apy.toFixed(3)}%`} />}
        <Fact title={t('products.staking.info.frequencyTitle')} value={t('products.staking.info.frequency')} />
        <Fact
          title={t('products.staking.info.minDeposit')}
          value={<ValueComponent value={minimumTopUp(params)} suffix={` ${NATIVE_DISPLAY_SYMBOL}`} />}
        />
      </FactsCard>
      <FactsCard>
        {fee && !isTestnet ? <Fact title={t('products.staking.info.poolFeeTitle')} value={`${fee}%`} /> : null}
        <Fee
          title={t('products.staking.info.depositFee')}
          about={{ description: t('products.staking.info.depositFeeDescription', { amount: numberText(deposit) }) }}
          amount={deposit}
        />
        <Fee
          title={t('products.staking.info.withdrawRequestFee')}
          about={{ description: t('products.staking.info.withdrawFeeDescription') }}
          amount={withdraw}
        />
        <Fee
          title={t('products.staking.info.withdrawCompleteFee')}
          about={{ description: t('products.staking.info.withdrawCompleteDescription') }}
          amount={withdraw}
        />
      </FactsCard>
    </>
  );
}

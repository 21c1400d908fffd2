import { t } from '@/i18n/t';

/** In hundredths of a percent. */
type PoolFee = bigint | number | undefined;

/** Undefined for a fee that is unknown or 0. */
export const feePercent = (poolFee: PoolFee): number | undefined => (poolFee ? Number(poolFee) / 100 : undefined);

/** What a pool's fee leaves of a yield, in percent. Undefined unless both are known and not 0. */
export function netApy(apy: number | undefined, poolFee: PoolFee): number | undefined {
  const fee = feePercent(poolFee);
  return apy && fee ? apy - (apy * fee) / 100 : undefined;
}

/** "APY ≈ 2.19%". Undefined for a yield that is unknown or 0. */
export const apyText = (apy: number | undefined): string | undefined =>
  apy ? `${t('common.apy')} ≈ ${apy.toFixed(2)}%` : undefined;

/** "Earn up to 2.19% with USDe". Undefined for a yield that is unknown or 0: an offer does without. */
export const offerText = (apy: number | undefined, tokenName: string): string | undefined =>
  apy ? t('products.staking.subtitle.join', { apy: apy.toFixed(2), tokenName }) : undefined;

interface PoolLine {
  /** Friendly address. */
  pool: string;
  /** After the fee. */
  apy: number | undefined;
  poolFee?: PoolFee;
  /** Also beside a yield. */
  namesFee?: boolean;
}

/** The line under a pool's name: its yield, else its fee, else its address. */
export function poolLine({ pool, apy, poolFee, namesFee }: PoolLine): string {
  const fee = feePercent(poolFee);
  const feeTitle = t('products.staking.info.poolFeeTitle');
  const yields = apyText(apy);
  if (yields) return namesFee && fee ? `${yields} • ${feeTitle} ${fee}%` : yields;
  return fee ? `${feeTitle}: ${fee}%` : `${pool.slice(0, 10)}...${pool.slice(-6)}`;
}

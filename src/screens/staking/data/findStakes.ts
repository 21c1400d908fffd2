/*
 * Looks for anything a wallet still has in the pools and answers with an obstacle to its deletion,
 * or with null when nothing is found. The nominator pools, the liquid pool and the USDe pool are
 * read at the same time and brought to one shape, a name with a list of amounts. A single search
 * over that list then decides.
 */
import { t } from '@/i18n/t';
import type { DeletionCheck } from '@/security/removal/obstacle';
import { addressKey } from '@/sync/cache/addressKey';
import { tonClient } from '@/sync/chain/clients';
import { knownNominatorPools, LIQUID_POOL_NAME, USDE_POOL_NAME } from '@/sync/parties/knownPools';
import { fetchLiquidStakingMember } from '@/sync/staking/liquidPool';
import { fetchStakingMemberQueryFn } from '@/sync/staking/nominatorPool';
import { fetchLiquidUSDeStakingMember } from '@/sync/staking/usdeStake';

/** Less doesn't count: anybody can send a wallet that much. */
const hundredths = (shares: bigint | string | undefined, decimals: bigint) =>
  BigInt(shares ?? 0) / 10n ** (decimals - 2n);

/** What a wallet has in pools, which deleting it would leave behind. The check for tokens misses shares without a price. */
export const findStakes: DeletionCheck = async ({ address }, network) => {
  const key = addressKey(address, network);
  // One block for the nominator pools, so that their answers describe the same moment.
  const { seqno } = await tonClient(network).getNewestBlock();
  const nominators = Array.from(knownNominatorPools(network.isTestnet), async ([pool, { name }]) => {
    const member = await fetchStakingMemberQueryFn(pool, address, network, seqno);
    // No member means no amounts, and an empty list can't count as held.
    const amounts = member ? [member.balance, member.pendingDeposit, member.pendingWithdraw, member.withdraw] : [];
    return { name, amounts };
  });
  // If one read fails the whole check rejects, so a failure isn't taken for an empty pool. Share
  // balances are cut to hundredths: with 9 decimals 9_999_999n becomes 0n and 10_000_000n becomes
  // 1n. Withdrawals under way aren't cut, so even one unit counts.
  const pools = await Promise.all([
    ...nominators,
    fetchLiquidStakingMember(key, network).then((member) => ({
      name: LIQUID_POOL_NAME,
      amounts: [hundredths(member?.balance, 9n), ...Object.values(member?.pendingWithdrawals ?? {}).map(BigInt)],
    })),
    fetchLiquidUSDeStakingMember(key, network).then((member) => ({
      name: USDE_POOL_NAME,
      amounts: [hundredths(member?.balance, 6n), member?.timeLocked?.balance ?? 0n],
    })),
  ]);
  // Just the first pool with something in it is named, in the order above: nominator pools,
  // liquid, USDe.
  const held = pools.find(({ amounts }) => amounts.some((amount) => amount > 0n));
  if (!held) return null;
  return {
    title: t('deleteAccount.error.hasTokenBalanceTitle', { symbol: held.name }),
    message: t('deleteAccount.error.hasUSDTBalanceMessage'),
  };
};

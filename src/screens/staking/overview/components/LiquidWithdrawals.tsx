/*
 * Turns two differently shaped records of leaving shares into one card with up to two rows, one
 * for what is pending and one for what can be collected. `RequestedReza` splits a list of requests
 * by the pool's current round, so both rows can show at once. `UnstakedUSDe` has a single lock,
 * which is wholly one or the other. Both look up the card's title by pool address and choose the
 * screen to open by `isLedger`.
 */
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useKnownPools } from '@/sync/parties/knownPools';
import { useEthena } from '@/sync/prices/usde';
import { type LiquidStakingMemberInfo, liquidPoolKey, useLiquidStaking } from '@/sync/staking/liquidPool';
import { usdeToNano } from '@/sync/staking/rates';
import type { LiquidUSDeStakingMemberInfo } from '@/sync/staking/usdeStake';
import { useHasRunOut } from '@/ui/components/useCountdown';
import { StatusCard, StatusRow } from '../../components/StatusRow';
import { LiquidReadyWithdraw } from '../../components/withdrawalRows';
import { sortRequests } from '../../liquid/data/requests';

// Home's word of what is on its way out of the pools that give shares. It leads to the pool, where it is collected.

interface WithdrawalCardProps {
  /** As the known pools are keyed. */
  pool: string;
  /** In billionths. */
  pending?: bigint;
  /**
   * Zero and `undefined` alike leave the row out; the same holds for `pending`.
   */
  ready?: bigint;
  isDollar?: boolean;
  onPress: () => void;
}

function WithdrawalCard({ pool, pending, ready, ...row }: WithdrawalCardProps) {
  const name = useKnownPools(useNetwork().isTestnet).get(pool)?.name;
  return (
    <StatusCard title={name}>
      {pending ? (
        <StatusRow
          {...row}
          title={t('products.staking.actions.withdraw')}
          note={t('products.staking.pending')}
          amount={pending}
        />
      ) : null}
      {ready ? <LiquidReadyWithdraw {...row} amount={ready} /> : null}
    </StatusCard>
  );
}

interface RequestedRezaProps {
  requests: LiquidStakingMemberInfo['pendingWithdrawals'];
  isLedger?: boolean;
}

export function RequestedReza({ requests, isLedger }: RequestedRezaProps) {
  const network = useNetwork();
  const { navigate } = useTypedNavigation();
  const status = useLiquidStaking();
  // Requests can't be sorted without the current round, so no card shows until the pool's status
  // is known.
  if (!status) return null;
  const { roundId, extras } = status;
  // Pending requests come as a list and are summed here: 3n and 4n give 7n, and an empty list
  // gives 0n, which hides the row. The ready part is passed on as it comes.
  const { pending, ready } = sortRequests(requests, { roundId, roundEnd: extras.roundEnd }, network.isTestnet);
  return (
    <WithdrawalCard
      pool={liquidPoolKey(network)}
      pending={pending.reduce((sum, { amount }) => sum + amount, NOTHING)}
      ready={ready}
      onPress={() => navigate(isLedger ? 'LedgerLiquidStaking' : 'LiquidStaking')}
    />
  );
}

const NOTHING = 0n;

interface UnstakedUSDeProps {
  lock: NonNullable<LiquidUSDeStakingMemberInfo['timeLocked']>;
  isLedger?: boolean;
}

export function UnstakedUSDe({ lock, isLedger }: UnstakedUSDeProps) {
  const { isTestnet } = useNetwork();
  const { navigate } = useTypedNavigation();
  // The text form of an address differs between testnet and mainnet, and it has to match the key
  // of the known pools or the card gets no title.
  const pool = useEthena().tsMinter.toString({ testOnly: isTestnet });
  const amount = usdeToNano(lock.balance);
  // The countdown ends one past the limit, so a limit of 9 runs to 10. The limit is a bigint and
  // must become a number before 1 can be added.
  const isReady = useHasRunOut(Number(lock.limit) + 1);
  return (
    <WithdrawalCard
      pool={pool}
      pending={isReady ? undefined : amount}
      ready={isReady ? amount : undefined}
      isDollar
      onPress={() => navigate(isLedger ? 'LedgerLiquidUSDeStaking' : 'LiquidUSDeStaking')}
    />
  );
}

/*
 * Shows what an account holds in one pool, what of it is pending, where the cycle stands and the
 * ways to add or take out. The pool comes from the route's parameter and is turned into a key,
 * which feeds the hooks and the navigation calls alike. Terms, status and membership are read
 * separately, so the frame is drawn at once and its parts appear as their data arrives. Switching
 * pools rewrites the route's parameter, and the same screen then renders for the chosen pool.
 */
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { fragment, useParams } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { addressKey } from '@/sync/cache/addressKey';
import { refreshInUse } from '@/sync/cache/refreshInUse';
import { useKnownPools } from '@/sync/parties/knownPools';
import {
  poolKeys,
  useStakingPoolMember,
  useStakingPoolParams,
  useStakingPoolStatus,
} from '@/sync/staking/nominatorPool';
import { useIsPoolAllowed } from '@/sync/staking/walletConfig';
import { Address } from '@/ton/address';
import { toNano } from '@/ton/coins';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { PoolFrame } from '../components/PoolFrame';
import { PricePill } from '../components/pills';
import { StakingCycle } from '../components/StakingCycle';
import { balanceOf, withdrawable } from '../data/position';
import { useStakingActive } from '../data/positions';
import { minimumTopUp } from '../data/terms';
import { RestrictedPoolBanner } from './components/RestrictedPoolBanner';
import { StakingPendingComponent } from './components/StakingPendingComponent';
import { restrictedFamilyOf } from './data/joining';

/** An account's position in one nominator pool. */
export const StakingFragment = fragment(StakingScreen);

/**
 * One whole coin in nano units, 1000000000n. The second pill prices this instead of the balance,
 * so it shows the rate.
 */
const oneCoin = toNano('1');

function StakingScreen() {
  const network = useNetwork();
  const navigation = useTypedNavigation();
  const account = useScreenAccount();
  const owner = account?.address;
  const ledger = account?.isLedger ?? false;
  const pool = addressKey(useParams<'Staking'>().pool, network);

  const terms = useStakingPoolParams(pool);
  const status = useStakingPoolStatus(pool);
  const member = useStakingPoolMember(pool, owner);
  const { positions } = useStakingActive(owner);
  // Also decides whether a top-up is offered: that needs a truthy answer, so the button stays away
  // while this is undefined, whereas the banner below waits for an explicit false.
  const isAllowed = useIsPoolAllowed(pool, owner);
  const family = restrictedFamilyOf(useKnownPools(network.isTestnet).get(pool)?.name);

  const balance = balanceOf(member);
  // On testnet the banner is 'team' whatever the pool is. Elsewhere an undefined answer shows
  // nothing, so the banner doesn't appear before the pool is known to be closed to this account.
  const banner = network.isTestnet ? 'team' : isAllowed === false ? family : undefined;
  const choosePool = () =>
    navigation.navigate(ledger ? 'StakingPoolSelectorLedger' : 'StakingPoolSelector', {
      current: pool,
      // Replaces this route's parameter in place of opening another screen, so the key above and
      // all that is read by it are derived anew.
      callback: (chosen) => navigation.base.setParams({ pool: chosen }),
    });
  // The form opens with the least top-up filled in. The bigint travels as decimal text:
  // 50000000000n becomes "50000000000", without the n.
  const topUp = () =>
    navigation.navigateStakingTransfer(
      { target: pool, amount: `${minimumTopUp(terms)}`, action: 'top_up' },
      { ledger },
    );
  // Passes no amount, so the form has no offer to start from and the user types one or takes the
  // maximum.
  const withdraw = () => navigation.navigateStakingTransfer({ target: pool, action: 'withdraw' }, { ledger });

  return (
    <PoolFrame
      pool={Address.parse(pool)}
      onSwitch={positions && positions.length > 1 ? choosePool : undefined}
      amount={balance}
      symbol={NATIVE_DISPLAY_SYMBOL}
      pills={
        <>
          <PricePill amount={balance} />
          <PricePill amount={oneCoin} showSign />
        </>
      }
      addressEnd={4}
      onTopUp={isAllowed ? topUp : undefined}
      onWithdraw={member && withdrawable(member) ? withdraw : undefined}
      onCalculate={() => navigation.navigateStakingCalculator({ target: pool }, ledger)}
      refresh={() => refreshInUse(null, poolKeys(pool, owner, network))}
      lead={status ? <StakingCycle stakeUntil={status.proxyStakeUntil} locked={status.locked} /> : null}
    >
      {member ? <StakingPendingComponent member={member} isLedger={ledger} owner={owner} /> : null}
      {banner ? <RestrictedPoolBanner type={banner} /> : null}
    </PoolFrame>
  );
}

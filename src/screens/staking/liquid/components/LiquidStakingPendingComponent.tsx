/*
 * Shows what a member has asked to withdraw and lets them collect what is due. The requests come
 * from the member's position and the current round from the pool's status, and `sortRequests`
 * splits them by age. Waiting requests get a row each, while the due ones are added up in a single
 * row that starts the collecting message.
 */
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { getLiquidStakingAddress } from '@/sync/parties/knownPools';
import {
  liquidPoolKey,
  liquidStakingMemberQuery,
  useLiquidStaking,
  useLiquidStakingMember,
} from '@/sync/staking/liquidPool';
import type { Address } from '@/ton/address';
import { liquidBody, storeLiquidCollect } from '@/ton/contracts/liquidPool';
import { StatusCard } from '../../components/StatusRow';
import { LiquidPendingWithdraw, LiquidReadyWithdraw } from '../../components/withdrawalRows';
import { handOnOrder } from '../../data/handOnOrder';
import { withdrawValue } from '../../data/terms';
import { useIsOnItsWay } from '../../data/usePoolTransfers';
import { sortRequests } from '../data/requests';

/** A member's withdrawal requests. One message collects all that are ready. */
export function LiquidStakingPendingComponent({ member, isLedger }: { member: Address; isLedger: boolean }) {
  const network = useNetwork();
  const { isTestnet } = network;
  const isOnItsWay = useIsOnItsWay(member, getLiquidStakingAddress(isTestnet));
  const navigation = useTypedNavigation();
  const status = useLiquidStaking();
  const position = useLiquidStakingMember(member);
  // All hooks stand above this return, because React needs the same hooks in the same order on
  // each render.
  if (!status || !position) return null;

  const { roundId, extras } = status;
  const { pending, ready } = sortRequests(
    position.pendingWithdrawals,
    { roundId, roundEnd: extras.roundEnd },
    isTestnet,
  );
  // The value sent along is the pool's withdrawal fee, not the sum being collected. The body names
  // the member.
  const collect = () =>
    handOnOrder(navigation, {
      isLedger,
      target: liquidPoolKey({ isTestnet }),
      value: withdrawValue(extras),
      body: liquidBody(storeLiquidCollect(0, member)),
      comment: 'Collect',
      signText: t('products.staking.transfer.withdrawStakeTitle'),
      payout: { owner: member, network, offer: liquidStakingMemberQuery(member, network).queryKey },
    });
  // `ready` is compared with undefined because a sum of 0n is falsy and still stands for a request
  // to collect. The button has no action while a transfer to the pool is on its way.
  return (
    <>
      {pending.length > 0 ? (
        <StatusCard>
          {pending.map(({ round, ...request }) => (
            <LiquidPendingWithdraw key={round} {...request} />
          ))}
        </StatusCard>
      ) : null}
      {ready === undefined ? null : (
        <StatusCard>
          <LiquidReadyWithdraw amount={ready} onPress={isOnItsWay ? undefined : collect} />
        </StatusCard>
      )}
    </>
  );
}

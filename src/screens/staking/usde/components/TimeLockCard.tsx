/*
 * Shows an owner's unstaked USDe as a countdown, and after it as a button that orders the
 * withdrawal. The card reads the lock itself and draws nothing where there is none, so a parent
 * needs no check before mounting it. The order goes to the owner's tsUSDe wallet as found in the
 * list of tokens.
 */
import { fromBnWithDecimals } from '@/core/money/amounts';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useEthena } from '@/sync/prices/usde';
import { type Address, parseAddress } from '@/ton/address';
import { createWithdrawLiquidUSDeStakingPayload, USDE_MESSAGE_VALUE } from '@/ton/contracts/usdeStaking';
import { useHasRunOut } from '@/ui/components/useSecondsLeft';
import { showAlert } from '@/ui/feedback/showAlert';
import { StatusCard } from '../../components/StatusRow';
import { LiquidPendingWithdraw, LiquidReadyWithdraw } from '../../components/withdrawalRows';
import { handOnOrder } from '../../data/handOnOrder';
import { USDE_DECIMALS, usdeToNano } from '../../data/rates';
import { useLiquidUSDeStakingMember, useUSDeAssetsShares } from '../../data/usdeStake';

/** Unstaked USDe: a countdown while they are locked, then the way to get them. */
export function TimeLockCard({ owner, isLedger }: { owner: Address; isLedger: boolean }) {
  const { isTestnet } = useNetwork();
  const navigation = useTypedNavigation();
  const { tsMinter } = useEthena();
  const lock = useLiquidUSDeStakingMember(owner)?.timeLocked;
  const wallet = parseAddress(useUSDeAssetsShares(owner)?.tsUsdeHint?.walletAddress.address ?? '');
  // Zero stands for no lock, because the countdown hook below needs a number before the card can
  // return.
  const lockEnd = Number(lock?.limit ?? 0);
  // The last second has to pass whole, or the vault would refuse.
  const isReady = useHasRunOut(lockEnd + 1);
  // Has to follow the hooks, which must run on each render. From here on the lock has a balance
  // above zero and an end, and the code below uses both without asking again.
  if (!lock?.balance || !lockEnd) return null;

  const withdraw = () => {
    // Without the wallet's address there is nowhere to send the order, so nothing is handed on.
    if (!wallet) return showAlert(t('transfer.error.invalidAddress'));
    // Orders the full locked balance, in the token's smallest units.
    handOnOrder(navigation, {
      isLedger,
      target: wallet.toString({ testOnly: isTestnet }),
      value: USDE_MESSAGE_VALUE,
      body: createWithdrawLiquidUSDeStakingPayload({ minterAddress: tsMinter, owner, amount: lock.balance }),
      signText: t('products.staking.transfer.ledgerSignText', { action: t('products.staking.withdraw') }),
    });
  };
  // The billionths are for the row's amount. The text beside it is made from the unconverted
  // balance with the token's own decimals, so the two must not be swapped.
  const amount = usdeToNano(lock.balance);
  return (
    <StatusCard>
      {isReady ? (
        <LiquidReadyWithdraw
          amount={amount}
          text={fromBnWithDecimals(lock.balance, USDE_DECIMALS)}
          isDollar
          onPress={withdraw}
        />
      ) : (
        <LiquidPendingWithdraw amount={amount} isDollar pendingUntil={lockEnd} />
      )}
    </StatusCard>
  );
}

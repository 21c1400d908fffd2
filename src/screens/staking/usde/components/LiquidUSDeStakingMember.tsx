/*
 * Shows what an account has in the USDe vault: a card for unstaked USDe under a time lock, if
 * there are such, and below it the card of its shares. The lock passes from a countdown to a
 * button, which builds the withdrawal order and hands it on to be signed. That order goes to the
 * owner's own tsUSDe wallet, whose address is looked up in two places.
 */
import { useQuery } from '@tanstack/react-query';
import { scalePrice } from '@/core/money/amounts';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { addressKey } from '@/sync/cache/addressKey';
import { jettonWalletAddressQuery } from '@/sync/jettons/walletAddress';
import { useEthena } from '@/sync/prices/usde';
import { USDE_DECIMALS, usdeToNano } from '@/sync/staking/rates';
import {
  type LiquidUSDeStakingMemberInfo,
  usdeMemberQuery,
  useLiquidUSDeStakingMember,
  useLiquidUSDeStakingRate,
  useUSDeAssetsShares,
} from '@/sync/staking/usdeStake';
import { type Address, parseAddress } from '@/ton/address';
import { createWithdrawLiquidUSDeStakingPayload, USDE_MESSAGE_VALUE } from '@/ton/contracts/usdeStaking';
import { useHasRunOut } from '@/ui/components/useCountdown';
import { showAlert } from '@/ui/feedback/showAlert';
import { numberText } from '@/ui/format/amountTexts';
import { coins } from '@/ui/logos/coins';
import { ShareCard } from '../../components/ShareCard';
import { StatusCard } from '../../components/StatusRow';
import { LiquidPendingWithdraw, LiquidReadyWithdraw } from '../../components/withdrawalRows';
import { handOnOrder } from '../../data/handOnOrder';
import { useIsOnItsWay } from '../../data/usePoolTransfers';
import { useUSDeHolding } from '../data/useUSDeHolding';

interface MemberProps {
  address: Address;
  isLedger: boolean;
}

/** An account's staked USDe, and above them those that it has unstaked. */
export function LiquidUSDeStakingMember({ address, isLedger }: MemberProps) {
  // The card needs both a balance and an end. If either is zero or missing, it isn't mounted, and
  // TimeLockCard can rely on having both.
  const lock = useLiquidUSDeStakingMember(address)?.timeLocked;
  const { shares, worth } = useUSDeHolding(address);
  const rate = useLiquidUSDeStakingRate();
  return (
    <>
      {lock?.balance && lock.limit ? <TimeLockCard address={address} isLedger={isLedger} lock={lock} /> : null}
      <ShareCard
        picture={coins.usde}
        symbol="tsUSDe"
        name="Staked USDe"
        amount={shares}
        worth={{ amount: worth, priceUSD: 1 }}
        rate={{ value: rate === undefined ? undefined : scalePrice(rate, 9), symbol: 'USDe', precision: 2 }}
        description={t('products.staking.pools.liquidUsdeDescription')}
      />
    </>
  );
}

/**
 * The member's lock without null and undefined, as the parent has checked for it before it mounts
 * the card.
 */
type Lock = NonNullable<LiquidUSDeStakingMemberInfo['timeLocked']>;

/** Unstaked USDe: a countdown while they are locked, then the way to get them. */
function TimeLockCard({ address: owner, isLedger, lock }: MemberProps & { lock: Lock }) {
  const network = useNetwork();
  const navigation = useTypedNavigation();
  const { tsMinter } = useEthena();
  const wallet = useShareWallet(owner);
  // While a transfer is under way the ready row gets no press handler, so that the same withdrawal
  // isn't ordered twice. A wallet that is still being looked up is passed as null here.
  const isOnItsWay = useIsOnItsWay(owner, wallet ?? null);
  // With an end of 1000, the countdown shows 1000 but the button waits until 1001 has run out.
  const lockEnd = Number(lock.limit);
  // The last second has to pass whole, or the vault would refuse.
  const isReady = useHasRunOut(lockEnd + 1);

  const withdraw = () => {
    // An undefined wallet leaves the button without a handler, so the alert is for null: the
    // lookup has ended without an address.
    if (!wallet) return showAlert(t('transfer.error.invalidAddress'));
    // Asks for the whole locked balance at once. The amount stays in the token's own units here,
    // while the card shows it in billionths. `payout` carries the key of the member's query, so it
    // has to be built from the same owner, master and network as that query.
    handOnOrder(navigation, {
      isLedger,
      target: addressKey(wallet, network),
      value: USDE_MESSAGE_VALUE,
      body: createWithdrawLiquidUSDeStakingPayload({ minterAddress: tsMinter, owner, amount: lock.balance }),
      tokenMaster: tsMinter,
      signText: t('products.staking.transfer.ledgerSignText', { action: t('products.staking.withdraw') }),
      payout: { owner, network, offer: usdeMemberQuery(owner, tsMinter, network).queryKey },
    });
  };
  const amount = usdeToNano(lock.balance);
  return (
    <StatusCard>
      {isReady ? (
        <LiquidReadyWithdraw
          amount={amount}
          text={numberText(lock.balance, USDE_DECIMALS)}
          isDollar
          onPress={isOnItsWay || wallet === undefined ? undefined : withdraw}
        />
      ) : (
        <LiquidPendingWithdraw amount={amount} isDollar pendingUntil={lockEnd} />
      )}
    </StatusCard>
  );
}

/**
 * Where the owner's tsUSDe lie. One who has unstaked all may have none in the list of tokens, so their master is asked too.
 * Undefined until either has answered; null if the master knows no wallet.
 */
function useShareWallet(owner: Address): Address | null | undefined {
  const { tsMinter } = useEthena();
  // An empty string stands in while the list is unread or has no tsUSDe, and then gives no
  // address.
  const listed = parseAddress(useUSDeAssetsShares(owner)?.tsUsdeHint?.walletAddress.address ?? '');
  // Asked even when the list has the address, since a hook can't be called conditionally.
  const { data } = useQuery(jettonWalletAddressQuery(tsMinter, owner, useNetwork()));
  // The listed address wins. Otherwise undefined means that the master hasn't answered, and an
  // answer of null is parsed as an empty string, which ends in null. Callers rely on the
  // difference: undefined disables the button, null leads to an alert.
  return listed ?? (data === undefined ? undefined : parseAddress(data ?? ''));
}

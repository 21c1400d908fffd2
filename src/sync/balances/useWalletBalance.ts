import { useQuery } from '@tanstack/react-query';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { sumOf } from '@/core/money/amounts';
import { useNetwork } from '@/core/network';
import type { Address } from '@/ton/address';
import { useNuvelaAccountStatus } from '../card/useNuvelaAccountStatus';
import { useNuvelaAccounts } from '../card/useNuvelaAccounts';
import { useAccountLite } from '../chain/accountLite';
import { dollarsToTon } from '../jettons/specialJetton';
import { usePrice } from '../prices/prices';
import { useEthena } from '../prices/usde';
import { useSolanaSavingsBalance } from '../solana/useSolanaSavingsBalance';
import { liquidStakingMemberQuery, requestedBy } from '../staking/liquidPool';
import { USDE_DECIMALS } from '../staking/rates';
import { unstakedBy, usdeMemberQuery } from '../staking/usdeStake';
import { useStaking } from '../staking/useStaking';
import { reduceNuvelaBalances, useNuvelaPrices } from './cardBalance';
import { useSavingsBalance } from './useSavingsBalance';

/** The wallet that a card stands for. */
export interface CardOwner {
  address: Address;
  pubKey: Uint8Array;
  isLedger?: boolean;
}

/** So often a service fails before the balance does without it. */
const FAILURES = 3;

/**
 * What is on its way out of a pool, of which its service alone knows. Few have anything there: a service that keeps failing must
 * not hide from all others what they have.
 */
const leaving = <Member>(
  { data, failureCount }: { data: Member | undefined; failureCount: number },
  amountOf: (member: Member | undefined) => bigint | undefined,
) => (data === undefined && failureCount >= FAILURES ? 0n : amountOf(data));

/** What the chain wallet is worth, in nanotons; undefined until all of it is known. Plain tokens don't count. */
export function useWalletBalance({ address, pubKey, isLedger }: CardOwner): bigint | undefined {
  const [ton] = usePrice();
  const balance = useAccountLite(address)?.balance;
  const staked = useStaking(address).total;
  const { savingsToTon, specialToTon } = useSavingsBalance(address);
  const network = useNetwork();
  const requested = leaving(useQuery(liquidStakingMemberQuery(address, network)), requestedBy);
  const dollars = leaving(useQuery(usdeMemberQuery(address, useEthena().tsMinter, network)), unstakedBy);
  const unstaked = dollarsToTon(dollars, USDE_DECIMALS, ton.price.usd);
  const solana = useSolanaSavingsBalance(solanaAddressFromPublicKey(pubKey), isLedger)?.solAssetsToTon;
  return sumOf([balance, staked, savingsToTon, specialToTon, requested, unstaked, ...(isLedger ? [] : [solana])]);
}

/** What the card service's accounts hold, in nanotons; undefined until all of it is known. */
export function useCardsBalance({ address }: CardOwner): bigint | undefined {
  const status = useNuvelaAccountStatus(address);
  const accounts = useNuvelaAccounts(address)?.accounts;
  const prices = useNuvelaPrices(address);
  // The status says which of the two lists counts.
  return status && accounts ? reduceNuvelaBalances(accounts, prices) : undefined;
}

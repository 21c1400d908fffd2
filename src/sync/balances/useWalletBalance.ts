import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { sumOf } from '@/core/money/amounts';
import type { Address } from '@/ton/address';
import { useNuvelaAccountStatus } from '../card/useNuvelaAccountStatus';
import { useNuvelaAccounts } from '../card/useNuvelaAccounts';
import { useAccountLite } from '../chain/accountLite';
import { dollarsToTon } from '../jettons/specialJetton';
import { usePrice } from '../prices/prices';
import { useSolanaSavingsBalance } from '../solana/useSolanaSavingsBalance';
import { requestedBy, useLiquidStakingMember } from '../staking/liquidPool';
import { USDE_DECIMALS } from '../staking/rates';
import { unstakedBy, useLiquidUSDeStakingMember } from '../staking/usdeStake';
import { useStaking } from '../staking/useStaking';
import { reduceNuvelaBalances, useNuvelaPrices } from './cardBalance';
import { useSavingsBalance } from './useSavingsBalance';

/** The wallet that a card stands for. */
export interface CardOwner {
  address: Address;
  pubKey: Uint8Array;
  isLedger?: boolean;
}

/** What the chain wallet is worth, in nanotons; undefined until all of it is known. Plain tokens don't count. */
export function useWalletBalance({ address, pubKey, isLedger }: CardOwner): bigint | undefined {
  const [ton] = usePrice();
  const balance = useAccountLite(address)?.balance;
  const staked = useStaking(address).total;
  const { savingsToTon, specialToTon } = useSavingsBalance(address);
  const requested = requestedBy(useLiquidStakingMember(address));
  const unstaked = dollarsToTon(unstakedBy(useLiquidUSDeStakingMember(address)), USDE_DECIMALS, ton.price.usd);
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

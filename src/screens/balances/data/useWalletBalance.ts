/*
 * Adds up two separate amounts for a wallet card, both in nanotons: what lies on chain and what
 * lies with the card service. An unknown part of the first counts as zero, while the second can be
 * undefined as a whole.
 */
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { useAccountLite } from '@/sync/chain/accountLite';
import { usePrice } from '@/sync/prices/prices';
import type { Address } from '@/ton/address';
import { useNuvelaAccounts } from '../../card/data/useNuvelaAccounts';
import { useSolanaSavingsBalance } from '../../solana/data/useSolanaSavingsBalance';
import { useStaking } from '../../staking/data/useStaking';
import { reduceNuvelaBalances } from './cardBalance';
import { useSavingsBalance } from './useSavingsBalance';

/** The wallet that a card stands for. */
export interface CardOwner {
  address: Address;
  pubKey: Uint8Array;
  isLedger?: boolean;
}

/** What the chain wallet is worth, in nanotons. Plain tokens don't count. */
export function useWalletBalance({ address, pubKey, isLedger }: CardOwner): bigint {
  const balance = useAccountLite(address)?.balance;
  const { total } = useStaking(address);
  const { savingsToTon, specialToTon } = useSavingsBalance(address);
  // Hooks must run in the same order at each drawing, so this one is called for a Ledger too and
  // its result is left out of the sum below.
  const { solAssetsToTon } = useSolanaSavingsBalance(solanaAddressFromPublicKey(pubKey), isLedger);
  return sum(balance, total, savingsToTon, specialToTon, isLedger ? undefined : solAssetsToTon);
}

/**
 * The default turns an undefined amount into 0n, so sum(5n, undefined) is 5n.
 */
const sum = (...amounts: (bigint | undefined)[]) => amounts.reduce<bigint>((total, amount = 0n) => total + amount, 0n);

/** What the card service's accounts hold, in nanotons. */
export function useCardsBalance({ address, pubKey, isLedger }: CardOwner): bigint {
  const [ton, , , usdy, xaut0] = usePrice();
  const solanaAddress = isLedger ? undefined : solanaAddressFromPublicKey(pubKey);
  const accounts = useNuvelaAccounts(address, solanaAddress)?.accounts ?? [];
  // A ticker missing here is counted at one dollar, and a price of 0 makes a balance in it
  // unknown.
  const prices = new Map([
    ['USDY', usdy.price.usd],
    ['XAUT0', xaut0.price.usd],
  ]);
  return reduceNuvelaBalances(accounts, ton.price.usd, prices);
}

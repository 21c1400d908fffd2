import { useQuery } from '@tanstack/react-query';
import { useNetwork } from '@/core/network';
import { accountLiteQuery, useAccountLite } from '@/sync/chain/accountLite';
import { hintsFullQuery } from '@/sync/jettons/hints';
import { useSpecialJetton } from '@/sync/jettons/specialJetton';
import { useDisplayableJettons } from '@/sync/jettons/useDisplayableJettons';
import { usePrice } from '@/sync/prices/prices';
import { type Address, parseAddress } from '@/ton/address';
import { type SavingsBalance, savingsBalance } from './savingsBalance';

/** What isn't known yet counts as nothing. */
export function useSavingsBalance(address: Address | string): SavingsBalance {
  const [ton] = usePrice();
  const nanotons = useAccountLite(address)?.balance;
  const { savings } = useDisplayableJettons(address);
  const special = useSpecialJetton(typeof address === 'string' ? parseAddress(address) : address);
  return savingsBalance({ nanotons, savings, special, usd: ton.price.usd });
}

const isThere = () => true;

/**
 * Whether a wallet's REZA and jettons have been read, so that sums of them are right. A list of jettons that can't be had
 * isn't waited for.
 */
export function useIsBalanceKnown(address: Address): boolean {
  const network = useNetwork();
  const coins = useQuery({ ...accountLiteQuery(address, network), select: isThere });
  const jettons = useQuery({ ...hintsFullQuery(address, network), select: isThere });
  return !!coins.data && (!!jettons.data || jettons.failureCount > 0);
}

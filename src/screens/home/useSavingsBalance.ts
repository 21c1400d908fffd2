/*
 * Gathers the native balance, the savings jettons, the special jetton and the dollar price of one
 * address, and leaves the sum to savingsBalance.
 */
import { useAccountLite } from '@/sync/accountLite';
import { parseAddress } from '@/sync/jettons/fields';
import { useDisplayableJettons } from '@/sync/jettons/useDisplayableJettons';
import { usePrice } from '@/sync/prices';
import { useSpecialJetton } from '@/sync/specialJetton';
import type { Address } from '@/ton/address';
import { type SavingsBalance, savingsBalance } from './savingsBalance';

/** What isn't known yet counts as nothing. */
export function useSavingsBalance(address: Address | string): SavingsBalance {
  const [ton] = usePrice();
  const nanotons = useAccountLite(address)?.balance;
  const { savings } = useDisplayableJettons(address);
  // The other hooks get the address as it came, but a string is parsed for this one.
  const special = useSpecialJetton(typeof address === 'string' ? parseAddress(address) : address);
  return savingsBalance({ nanotons, savings, special, usd: ton.price.usd });
}

/*
 * Gathers the balances and the price for one address from their hooks and leaves the arithmetic to
 * `savingsBalance`.
 */
import { type Address, parseAddress } from '@/ton/address';
import { useAccountLite } from '../chain/accountLite';
import { useSpecialJetton } from '../jettons/specialJetton';
import { useDisplayableJettons } from '../jettons/useDisplayableJettons';
import { usePrice } from '../prices/prices';
import { type SavingsBalance, savingsBalance } from './savingsBalance';

export function useSavingsBalance(address: Address | string): SavingsBalance {
  const [ton] = usePrice();
  const nanotons = useAccountLite(address)?.balance;
  const { savings, hasAllSavings } = useDisplayableJettons(address);
  const special = useSpecialJetton(typeof address === 'string' ? parseAddress(address) : address);
  // An incomplete list of savings is passed as undefined, so the total stays unknown instead of
  // showing too little for a while.
  return savingsBalance({ nanotons, savings: hasAllSavings ? savings : undefined, special, usd: ton.price.usd });
}

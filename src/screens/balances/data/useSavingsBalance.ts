/*
 * Gathers what the sync hooks know of one address and hands it to savingsBalance, which does the
 * arithmetic. It keeps no state of its own.
 */
import { useAccountLite } from '@/sync/chain/accountLite';
import { useSpecialJetton } from '@/sync/jettons/specialJetton';
import { useDisplayableJettons } from '@/sync/jettons/useDisplayableJettons';
import { usePrice } from '@/sync/prices/prices';
import { type Address, parseAddress } from '@/ton/address';
import { type SavingsBalance, savingsBalance } from './savingsBalance';

export function useSavingsBalance(address: Address | string): SavingsBalance {
  const [ton] = usePrice();
  const nanotons = useAccountLite(address)?.balance;
  const { savings, hasAllSavings } = useDisplayableJettons(address);
  // This hook gets a parsed address in each case, while the two above take either form.
  const special = useSpecialJetton(typeof address === 'string' ? parseAddress(address) : address);
  return savingsBalance({ nanotons, savings: hasAllSavings ? savings : undefined, special, usd: ton.price.usd });
}

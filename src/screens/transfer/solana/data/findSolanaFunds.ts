import { isLastOfKey } from '@/core/appState/isLastOfKey';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { t } from '@/i18n/t';
import type { DeletionCheck } from '@/security/removal/obstacle';
import { SIGNATURE_FEE } from '@/solana/order';
import { knownSolanaTokens } from '@/sync/jettons/solanaTokens';
import { fetchSolanaAccountBalance } from '@/sync/solana/useSolanaAccount';
import { fetchSolanaTokens } from '@/sync/solana/useSolanaTokens';

/** What the key holds on Solana, which deleting its last wallet would leave behind. */
export const findSolanaFunds: DeletionCheck = async ({ publicKey }, network) => {
  if (!isLastOfKey(publicKey)) return null;
  const address = solanaAddressFromPublicKey(publicKey);
  const [{ balance }, tokens] = await Promise.all([
    fetchSolanaAccountBalance(address, network),
    fetchSolanaTokens(address, network),
  ]);
  // Tokens first, since sending them takes SOL. They count whether or not their price has been read.
  const token = tokens.find((one) => knownSolanaTokens.has(one.address) && BigInt(one.amount) > 0n);
  // Whoever has no more than that can send nothing.
  if (!token && BigInt(balance) <= SIGNATURE_FEE) return null;
  return {
    title: t('deleteAccount.error.hasTokenBalanceTitle', { symbol: token?.symbol ?? 'SOL' }),
    message: t('deleteAccount.error.hasUSDTBalanceMessage'),
  };
};

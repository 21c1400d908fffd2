import { isLastOfKey } from '@/core/appState/isLastOfKey';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { t } from '@/i18n/t';
import type { DeletionCheck } from '@/security/removal/obstacle';
import { SIGNATURE_FEE } from '@/solana/order';
import { associatedTokenAddress, tokensIn } from '@/solana/tokenAccounts';
import { guardedSolanaTokens } from '@/sync/jettons/solanaTokens';
import { askSolanaNode } from '@/sync/solana/solanaClients';
import { fetchSolanaTokens } from '@/sync/solana/useSolanaTokens';

/**
 * What the key holds on Solana, which deleting its last wallet would leave behind. The service's list may leave tokens out or
 * be late, so a node is asked as well. But that names only what lies in associated accounts of the older token program.
 */
export const findSolanaFunds: DeletionCheck = async ({ publicKey }, network) => {
  if (!isLastOfKey(publicKey)) return null;
  const address = solanaAddressFromPublicKey(publicKey);
  const accountAt = (at: string) => askSolanaNode(network, (client) => client.getAccountInfo(at));
  const [account, list, ...onChain] = await Promise.all([
    accountAt(address),
    fetchSolanaTokens(address, network),
    ...Array.from(guardedSolanaTokens, async ([mint, { symbol }]) => {
      const held = tokensIn(await accountAt(associatedTokenAddress(address, mint)));
      return held?.owner === address && held.tokens > 0n && symbol;
    }),
  ]);
  // Tokens first, since sending them takes SOL. They count whether or not their price has been read.
  const listed = list.find((one) => guardedSolanaTokens.has(one.address) && BigInt(one.amount) > 0n);
  const token = onChain.find(Boolean) || listed?.symbol;
  // Whoever has no more than that can send nothing.
  if (!token && (account?.lamports ?? 0n) <= SIGNATURE_FEE) return null;
  return {
    title: t('deleteAccount.error.hasTokenBalanceTitle', { symbol: token || 'SOL' }),
    message: t('deleteAccount.error.hasUSDTBalanceMessage'),
  };
};

import { isLastOfKey } from '@/core/appState/isLastOfKey';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { t } from '@/i18n/t';
import type { DeletionCheck } from '@/security/removal/obstacle';
import { SIGNATURE_FEE } from '@/solana/order';
import { associatedTokenAddress, tokensIn } from '@/solana/tokenAccounts';
import { guardedSolanaTokens } from '@/sync/jettons/solanaTokens';
import { askSolanaNode, endpointsOf, solanaClients } from '@/sync/solana/solanaClients';
import { fetchSolanaTokens } from '@/sync/solana/useSolanaTokens';

/** About a cent, in a token's smallest units. Anybody can send less, and whoever has no SOL can't send it on. */
const cents = new Map([
  ['USDC', 10_000n],
  ['USDT', 10_000n],
  ['USDY', 10_000n],
  ['XAUt0', 3n],
  ['wSOL', 50_000n],
]);

const isWorthAWord = (symbol: string, units: bigint) => units >= (cents.get(symbol) ?? 1n);

/**
 * What the key holds on Solana, which deleting its last wallet would leave behind. The service's list may leave tokens out or
 * be late, so a node is asked as well. But that names only what lies in associated accounts of the older token program.
 */
export const findSolanaFunds: DeletionCheck = async ({ publicKey }, network) => {
  if (!isLastOfKey(publicKey)) return null;
  const address = solanaAddressFromPublicKey(publicKey);
  const [, other] = endpointsOf(solanaClients(network));
  // A node that answers for another network knows of nothing here, and the key would go with what is.
  const accountAt = async (at: string) =>
    (await askSolanaNode(network, (client) => client.getAccountInfo(at))) ??
    (await other.getAccountInfo(at).catch(() => null));
  const [account, list, ...onChain] = await Promise.all([
    accountAt(address),
    fetchSolanaTokens(address, network),
    ...Array.from(guardedSolanaTokens, async ([mint, { symbol }]) => {
      const held = tokensIn(await accountAt(associatedTokenAddress(address, mint)));
      return held?.owner === address && isWorthAWord(symbol, held.tokens) && symbol;
    }),
  ]);
  // Tokens first, since sending them takes SOL. They count whether or not their price has been read.
  const listed = list.flatMap((one) => {
    const symbol = guardedSolanaTokens.get(one.address)?.symbol;
    return symbol && isWorthAWord(symbol, BigInt(one.amount)) ? symbol : [];
  });
  const token = [...onChain, ...listed].find(Boolean);
  // Whoever has no more than that can send nothing.
  if (!token && (account?.lamports ?? 0n) <= SIGNATURE_FEE) return null;
  return {
    title: t('deleteAccount.error.hasTokenBalanceTitle', { symbol: token || 'SOL' }),
    message: t('deleteAccount.error.hasUSDTBalanceMessage'),
  };
};

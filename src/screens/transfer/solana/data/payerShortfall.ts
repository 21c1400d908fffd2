import { lackOfLamports, type SendSolanaTransactionError } from './solanaErrors';
import { accountAt, rentFor, type SolanaNodes } from './withFallback';

/**
 * What a payer lacks to spend so many lamports, fees included, and keep the rent of the own account. It is no lack that
 * nothing is left: the account closes then.
 */
export async function payerShortfall(
  payer: string,
  spent: bigint,
  nodes: SolanaNodes,
): Promise<SendSolanaTransactionError | null> {
  const rest = ((await accountAt(payer, nodes))?.lamports ?? 0n) - spent;
  if (rest === 0n) return null;
  const least = await rentFor(0, nodes);
  return rest < least ? lackOfLamports(least - rest) : null;
}

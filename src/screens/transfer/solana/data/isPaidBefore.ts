import type { SolanaOrder } from '@/solana/order';
import type { SolanaRpc } from '@/solana/rpc';
import { askEither } from './sendSigned';
import type { SolanaNodes } from './withFallback';

/**
 * Whether this wallet has paid the same bill: a transaction names it with all references of the order. One reference alone may
 * be the shop's own, and stand on each of its bills. False while no node can say.
 */
export async function isPaidBefore(
  { reference = [] }: SolanaOrder,
  sender: string,
  nodes: SolanaNodes,
): Promise<boolean> {
  const [first, ...others] = reference;
  if (!first) return false;
  const findPayment = async (client: SolanaRpc) => {
    let found = await client.getSignaturesForAddress(first);
    for (const address of [...others, sender]) {
      // Nobody has paid most bills yet.
      if (found.length === 0) return null;
      const named = new Set(await client.getSignaturesForAddress(address));
      found = found.filter((signature) => named.has(signature));
    }
    return found[0] ?? null;
  };
  return (await askEither(nodes, findPayment)) !== null;
}

import type { SolanaOrder } from '@/solana/order';
import type { SolanaRpc } from '@/solana/rpc';
import { askEither, soon } from './sendSigned';
import type { SolanaNodes } from './withFallback';

/**
 * Whether this wallet has paid the same bill: a transaction names it with all references of the order. One reference alone may
 * be the shop's own, and stand on each of its bills. False when no node can say in time.
 */
export async function isPaidBefore(
  { reference = [] }: SolanaOrder,
  sender: string,
  nodes: SolanaNodes,
): Promise<boolean> {
  const [first, ...others] = reference;
  if (!first) return false;
  const isPaid = async (client: SolanaRpc) => {
    let found = await client.getSignaturesForAddress(first);
    for (const address of [...others, sender]) {
      // Nobody has paid most bills yet.
      if (found.length === 0) return false;
      const named = new Set(await client.getSignaturesForAddress(address));
      found = found.filter((signature) => named.has(signature));
    }
    return found.length > 0;
  };
  return (await soon(askEither(nodes, isPaid), nodes)) ?? false;
}

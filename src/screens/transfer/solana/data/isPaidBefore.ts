import { settings } from '@/core/settings';
import { instructionFields } from '@/solana/instructions/instructionFields';
import { MEMO_PROGRAM } from '@/solana/memo';
import type { SolanaOrder } from '@/solana/order';
import { readRequest } from '@/solana/readRequest';
import type { SolanaRpc } from '@/solana/rpc';
import { associatedTokenAddress } from '@/solana/tokenAccounts';
import { fromBase64, utf8 } from '@/ton/bytes';
import { askEither, soon } from './sendSigned';
import { fetchKit, type SolanaNodes } from './withFallback';

/** A regular of a shop may have paid hundreds of bills there. */
const READ_AT_ONCE = 10;

/**
 * Whether this wallet has paid the same bill: a transaction names it with all references of the order, and has paid as much of
 * the same asset, with the same memo. The references alone may be the shop's own, and stand on each of its bills. Where nobody
 * can say in time what such a transaction has paid, it may be that one. False when no node can say whether there is any.
 */
export async function isPaidBefore(order: SolanaOrder, sender: string, nodes: SolanaNodes): Promise<boolean> {
  const [first, ...others] = order.reference ?? [];
  if (!first) return false;
  let isNamed = false;
  const isPaid = async (client: SolanaRpc) => {
    let found = await client.getSignaturesForAddress(first);
    for (const address of [...others, sender]) {
      // Nobody has paid most bills yet.
      if (found.length === 0) break;
      const named = new Set(await client.getSignaturesForAddress(address));
      found = found.filter((signature) => named.has(signature));
    }
    // The other node may have found some.
    if (found.length === 0) return isNamed;
    isNamed = true;
    for (let start = 0; start < found.length; start += READ_AT_ONCE) {
      const some = found.slice(start, start + READ_AT_ONCE);
      const transactions = await Promise.all(some.map(client.getTransaction));
      const answers = await Promise.all(transactions.map((text) => paysAsMuch(text, order, sender)));
      if (answers.includes(true)) return true;
    }
    return false;
  };
  return (await soon(askEither(nodes, isPaid), nodes)) ?? isNamed;
}

async function paysAsMuch(text: string, { amount, token, comment }: SolanaOrder, sender: string): Promise<boolean> {
  const request = readRequest(await fetchKit(), 'versioned-transaction', text, settings.NUVELA_PROGRAM_ADDRESS);
  if (!request) return true;
  const { instructions } = request;
  const memos = instructions.flatMap(({ programId, data = '' }) => (programId === MEMO_PROGRAM ? data : []));
  if (memos.map((data) => utf8.decode(fromBase64(data))).join('\n') !== (comment ?? '')) return false;
  const payer = token ? associatedTokenAddress(sender, token.mint) : sender;
  return instructions.map(instructionFields).some(({ from, validAmount }) => from === payer && validAmount === amount);
}

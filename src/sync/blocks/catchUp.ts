import { createBackoffFailable } from '@/core/calls/backoff';
import type { Network } from '@/core/network';
import type { TonClient4 } from '@/ton/client/TonClient4';
import { addressKey } from '../cache/addressKey';
import { onAccountsTouched, touchAllAccounts } from './touchAccounts';

/** From here on, reading everything again is cheaper than finding out what changed. */
const TOO_MANY = 5;

const retry = createBackoffFailable({ maxFailureCount: 10, maxDelay: 5000 });

/**
 * Makes up for the blocks between two, of which the stream said nothing. Ends as soon as it is known what has to be read
 * again, and never fails. `signal` ends the search for it.
 */
export async function onBlockMissed(
  client: Pick<TonClient4, 'getBlock'>,
  from: number,
  to: number,
  network: Network,
  signal?: AbortSignal,
): Promise<void> {
  if (to - from - 1 >= TOO_MANY) {
    touchAllAccounts();
    return;
  }
  try {
    const blocks = await Promise.all(
      getMissedBlocksRange(from, to).map((seqno) =>
        retry(`missed-block-${seqno}`, () => client.getBlock(seqno), { signal }),
      ),
    );
    const transactions = blocks.flatMap(({ shards }) => shards.flatMap((shard) => shard.transactions));
    const accounts = transactions.map(({ account }) => account);
    onAccountsTouched(touchedSet(accounts, network));
  } catch {
    touchAllAccounts();
  }
}

/** Neither `from` nor `to` is one of them. */
export const getMissedBlocksRange = (from: number, to: number): number[] =>
  Array.from({ length: Math.max(0, to - from - 1) }, (_, index) => from + 1 + index);

/** Accounts as a server names them, as query keys name them. Mainnet servers use that form already. */
export const touchedSet = (accounts: string[], network: Network): Set<string> =>
  new Set(network.isTestnet ? accounts.map((account) => addressKey(account, network)) : accounts);

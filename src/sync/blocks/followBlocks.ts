import type { Network } from '@/core/network';
import { storage } from '@/core/stores/storage';
import { setInStepWithChain } from '../cache/queryClient';
import { whenSaved } from '../cache/snapshot';
import { tonClient } from '../chain/clients';
import type { BlockChangedMessage } from './BlocksWatcher';
import { onBlockMissed, touchedSet } from './catchUp';
import { setChainTime } from './chainClock';
import { forgetLastBlock, setLastBlock, setStreamSilent } from './lastBlock';
import { setNewestBlock } from './newestBlock';
import { markAllAccounts, onAccountsTouched, touchAllAccounts } from './touchAccounts';

const KEY = 'lastBlock';
/** No server is so many blocks behind the others, which is ten seconds. */
const MOST_LAG = 25;

/** The last block that the process handled, on the network of the moment. */
let handled: number | undefined;
/** The blocks after which something is still missing. */
const gaps = new Set<number>();
/** Whether blocks are coming in. */
let isFollowing = false;

/** Has everything read again that changed since the last block that the app handled, in this run or an earlier one. */
export function onBlock(
  { seqno, lastUtime, changed }: BlockChangedMessage,
  network: Network,
  signal?: AbortSignal,
): void {
  const before = handled ?? storage.getNumber(KEY) ?? 0;
  // Each connection may lead to another server. One that is behind would have all that is known read again, as it was before.
  if (seqno < before && seqno > before - MOST_LAG) return;
  const wasAwaited = setLastBlock(network, seqno);
  setNewestBlock(network, { seqno, lastUtime });
  setChainTime(lastUtime);
  handled = seqno;
  isFollowing = true;
  // Lower: the chain is another one, as when a local network starts again.
  if (!before || seqno < before) touchAllAccounts(wasAwaited);
  else if (seqno > before + 1) {
    const missed = onBlockMissed(tonClient(network), before, seqno, network, signal);
    gaps.add(before);
    missed.then(() => {
      if (gaps.delete(before)) noteProgress();
    });
  }
  onAccountsTouched(touchedSet(Object.keys(changed), network));
  noteProgress();
}

/** Call it when blocks were lost: until the next one, nobody knows what has changed. */
export function onBlocksLost(): void {
  isFollowing = false;
  setInStepWithChain(false);
}

/** Call it when blocks have stopped coming. */
export function onSilence(network: Network): void {
  onBlocksLost();
  setStreamSilent(network);
}

function noteProgress(): void {
  if (handled === undefined) return;
  setInStepWithChain(isFollowing && gaps.size === 0);
  const complete = Math.min(handled, ...gaps);
  // Never before the device knows what is out of date: or an app that is closed right after a payment forgets it.
  whenSaved(() => {
    try {
      storage.set(KEY, complete);
    } catch {
      // The device is full. The next start catches up from an older block.
    }
  });
}

/** Call it on a switch of networks: blocks are counted anew, and all that was known may be out of date. */
export function forgetBlocks(): void {
  handled = undefined;
  gaps.clear();
  onBlocksLost();
  whenSaved(() => {});
  storage.delete(KEY);
  forgetLastBlock();
  markAllAccounts();
}

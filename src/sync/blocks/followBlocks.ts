import type { Network } from '@/core/network';
import { storage } from '@/core/stores/storage';
import { whenSaved } from '../cache/snapshot';
import { tonClient } from '../chain/clients';
import type { BlockChangedMessage } from './BlocksWatcher';
import { onBlockMissed, touchedSet } from './catchUp';
import { forgetLastBlock, setLastBlock } from './lastBlock';
import { markAllAccounts, onAccountsTouched, touchAllAccounts } from './touchAccounts';

const KEY = 'lastBlock';

/** The last block that the process handled, on the network of the moment. */
let handled: number | undefined;
/** The blocks after which something is still missing. */
const gaps = new Set<number>();

/** Has everything read again that changed since the last block that the app handled, in this run or an earlier one. */
export function onBlock({ seqno, changed }: BlockChangedMessage, network: Network, signal?: AbortSignal): void {
  setLastBlock(network, seqno);
  const before = (handled ?? storage.getNumber(KEY)) || seqno;
  handled = seqno;
  // Lower: the chain is another one, as when a local network starts again.
  if (seqno < before) touchAllAccounts();
  if (seqno > before + 1) {
    const missed = onBlockMissed(tonClient(network), before, seqno, network, signal);
    gaps.add(before);
    missed.then(() => {
      if (gaps.delete(before)) rememberBlock();
    });
  }
  onAccountsTouched(touchedSet(Object.keys(changed), network));
  rememberBlock();
}

/** Never before the device knows what is out of date: or an app that is closed right after a payment forgets it. */
function rememberBlock(): void {
  if (handled === undefined) return;
  const complete = Math.min(handled, ...gaps);
  whenSaved(() => storage.set(KEY, complete));
}

/** Call it on a switch of networks: blocks are counted anew, and all that was known may be out of date. */
export function forgetBlocks(): void {
  handled = undefined;
  gaps.clear();
  whenSaved(() => {});
  storage.delete(KEY);
  forgetLastBlock();
  markAllAccounts();
}

import { z } from 'zod';
import { logger } from '@/core/log';
import { type Network, solanaNetworkName } from '@/core/network';
import { settings } from '@/core/settings';
import { queries } from '../cache/queries';
import { queryClient, touch } from '../cache/queryClient';
import { SocketLine } from '../sockets/SocketLine';

const RECONNECT_MS = 5000;
const MOST_RECONNECTS = 1000;
/** A burst of changes is read once, this long after the last of them. */
const SETTLE_MS = 6000;

const { log, warn } = logger('solana-account-watcher');

const changeSchema = z.object({
  event: z.literal('message'),
  data: z.object({ result: z.object({ context: z.object({ slot: z.number() }) }) }),
});

/** 0 for a frame that reports no change. */
function slotOf(frame: string): number {
  try {
    return changeSchema.parse(JSON.parse(frame)).data.result.context.slot;
  } catch {
    return 0;
  }
}

/** The histories of both chains in which this Solana address takes part. */
export const jointHistoriesOf = (address: string) =>
  queryClient
    .getQueryCache()
    .findAll({ queryKey: ['transactions', 'v3'], predicate: ({ queryKey }) => queryKey.at(-1) === address });

/** Has the balance, the holdings and page one of each history read again. */
export function invalidateSolanaAccount(address: string, network: Network): void {
  const queryKey = queries.solanaAccount(address, solanaNetworkName(network)).all;
  for (const query of [...queryClient.getQueryCache().findAll({ queryKey }), ...jointHistoriesOf(address)])
    touch(query);
}

/**
 * Keeps the answers about a Solana address up to date, and gives the end of that. A change that has been reported by
 * then is still read. `reconnects` counts on from one call to the next.
 */
export function watchSolanaAccount(address: string, network: Network, reconnects: { count: number }): () => void {
  const line = new SocketLine(`${settings.SERVICE_URL}/solana/${solanaNetworkName(network)}/account/${address}/ws`);
  let settling: ReturnType<typeof setTimeout> | undefined;

  function onChange(): void {
    clearTimeout(settling);
    settling = setTimeout(() => invalidateSolanaAccount(address, network), SETTLE_MS);
  }

  function connect(isAfterDrop: boolean): void {
    log(`Opening WebSocket connection to: ${line.url}`);
    line.open({
      onOpen() {
        log('WebSocket connection opened');
        // Nobody reports what changed while there was no socket.
        if (isAfterDrop) onChange();
      },
      onText(text) {
        const slot = slotOf(text);
        if (slot === 0) return;
        log(`[sol] account ${address} updated at slot ${slot}`);
        onChange();
      },
      onClose: () => onDrop('WebSocket connection closed'),
      onError: () => onDrop('WebSocket error'),
    });
  }

  function onDrop(reason: string): void {
    warn(reason);
    line.close();
    if (reconnects.count >= MOST_RECONNECTS) return;
    line.setTimer(RECONNECT_MS, () => {
      reconnects.count++;
      connect(true);
    });
  }

  connect(false);
  return () => line.close();
}

import { z } from 'zod';
import { logger } from '@/core/log';
import { type Network, solanaNetworkName } from '@/core/network';
import { settings } from '@/core/settings';
import { queries } from '../cache/queries';
import { queryClient, touch } from '../cache/queryClient';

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
function slotOf(frame: unknown): number {
  try {
    return changeSchema.parse(JSON.parse(String(frame))).data.result.context.slot;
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
  const url = `${settings.SERVICE_URL.replace(/^http/, 'ws')}/solana/${solanaNetworkName(network)}/account/${address}/ws`;
  let socket: WebSocket;
  let reconnect: ReturnType<typeof setTimeout> | undefined;
  let settling: ReturnType<typeof setTimeout> | undefined;

  function onChange(): void {
    clearTimeout(settling);
    settling = setTimeout(() => invalidateSolanaAccount(address, network), SETTLE_MS);
  }

  function connect(isAfterDrop: boolean): void {
    log(`Opening WebSocket connection to: ${url}`);
    socket = new WebSocket(url);
    socket.onopen = () => {
      log('WebSocket connection opened');
      // Nobody reports what changed while there was no socket.
      if (isAfterDrop) onChange();
    };
    socket.onmessage = ({ data }) => {
      const slot = slotOf(data);
      if (slot === 0) return;
      log(`[sol] account ${address} updated at slot ${slot}`);
      onChange();
    };
    socket.onclose = () => onDrop('WebSocket connection closed');
    socket.onerror = () => onDrop('WebSocket error');
  }

  function onDrop(reason: string): void {
    warn(reason);
    tearDown();
    if (reconnects.count >= MOST_RECONNECTS) return;
    reconnect = setTimeout(() => {
      reconnects.count++;
      connect(true);
    }, RECONNECT_MS);
  }

  function tearDown(): void {
    clearTimeout(reconnect);
    Object.assign(socket, { onopen: null, onmessage: null, onclose: null, onerror: null });
    socket.close();
  }

  connect(false);
  return tearDown;
}

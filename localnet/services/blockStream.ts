/*
 * Pushes a short JSON notice of each block to the WebSockets of the network it belongs to. Mainnet
 * and testnet each have their own stream, with a state and a set of sockets; connecting fills the
 * set, and the control switches the state that decides whether newcomers are admitted and blocks
 * are sent.
 */
import type { WebSocket } from 'ws';
import { toBase64 } from '@/ton/bytes';
import { toJson } from '../respond';
import { type Call, networkOf, Refusal, service } from '../service';
import type { Block } from '../ton/chain';
import type { NetworkName } from '../world';

export type StreamState = 'open' | 'silent' | 'closed';

interface Stream {
  state: StreamState;
  sockets: Set<WebSocket>;
}

/** What each block changed: the last transaction of every account in it. */
const frame = ({ seqno, time, transactions }: Block): string =>
  toJson({
    seqno,
    lastUtime: time,
    changed: Object.fromEntries(
      transactions.map(({ address, lt, hash }) => [address.toString(), { hash: toBase64(hash), lt }]),
    ),
  });

const newStream = (): Stream => ({ state: 'open', sockets: new Set() });

/** Names each new block to everybody who listens, once its states can be read. */
export const blockStream = service({
  name: 'blockStream',
  host: ['mainnet', 'testnet'],
  state: () => ({ mainnet: newStream(), testnet: newStream() }),
  admits: ({ state, host }) => state[host as NetworkName].state !== 'closed',
  sockets: {
    '/block/watch/changed': (socket, { state, host }) => {
      const { sockets } = state[host as NetworkName];
      sockets.add(socket);
      socket.on('close', () => sockets.delete(socket));
    },
  },
  controls: {
    stream: ({ state, body }: Call<Record<NetworkName, Stream>, { network?: NetworkName; state: StreamState }>) => {
      const stream = state[networkOf(body)];
      // The body's type is not checked at run time, so an unknown state has to be turned away
      // before it is stored.
      if (!['open', 'silent', 'closed'].includes(body.state)) throw new Refusal(400, `No stream is "${body.state}"`);
      stream.state = body.state;
      if (body.state === 'closed') for (const socket of stream.sockets) socket.close();
      return {};
    },
  },
  onBlock(block, state) {
    const stream = state[block.network];
    // A silent stream keeps its sockets but skips the block. Nothing is queued, so after reopening
    // listeners hear only of later blocks.
    if (stream.state !== 'open') return;
    const text = frame(block);
    for (const socket of stream.sockets) socket.send(text);
  },
});

/*
 * Passes requests between wallets: one is created over HTTP or by a control, pushed to the sockets
 * of the wallet it asks, and ended by a signed answer or by time. `ask` starts a request and `end`
 * finishes it, and both notify the open streams. No request has a timer of its own: `current`
 * expires those that are overdue, so code that needs the requests should go through it rather than
 * read the state directly. Each new block calls it too.
 */
import { hash, randomUUID } from 'node:crypto';
import type { WebSocket } from 'ws';
import { z } from 'zod';
import type { Address } from '@/ton/address';
import { fromHex } from '@/ton/bytes';
import { people, sampleWallets } from '../people';
import { type Located, networkInPath, readAddress, readBody } from '../requests';
import { toJson } from '../respond';
import { type Call, networkOf, Refusal, service } from '../service';
import { isSignedBy } from '../signatures';
import { onNetwork } from '../ton/controls';
import type { NetworkName, World } from '../world';

/**
 * Also one of the signed fields of a creation, so a wallet has to sign this same number.
 */
const LIFE_SECONDS = 300;
/** By which a caller's clock may be off. */
const LEEWAY_SECONDS = 300;
/**
 * Milliseconds, as `setInterval` takes them, unlike the seconds above.
 */
const HEARTBEAT_MS = 15_000;

/**
 * A request starts as pending and leaves that once; the other three are final.
 */
type Status = 'pending' | 'confirmed' | 'declined' | 'expired';

/**
 * Goes to clients as it stands, so its field names are part of the protocol.
 */
interface WalletRequest {
  requestId: string;
  network: NetworkName;
  status: Status;
  /** Both as the asking wallet wrote them. */
  requestor: string;
  confirmant: string;
  message?: string;
  /** Unix seconds. */
  expiresAt: number;
}

/**
 * A request before it has an id or a deadline. Its time starts in `ask`, so a question that waits
 * doesn't age.
 */
type Question = Pick<WalletRequest, 'network' | 'requestor' | 'confirmant' | 'message'>;

interface State {
  /**
   * Oldest first. Ended requests stay, and the list without a type still shows them.
   */
  requests: WalletRequest[];
  /**
   * Sockets that receive notifications. One that unsubscribed is missing here though it is still
   * open.
   */
  streams: Map<WebSocket, Located>;
  /** Asked once their confirmant watches. */
  waiting: Question[];
  dropsAll: boolean;
}

/**
 * The part of a call that `onBlock` can also supply, so that expiry works without a request.
 */
type Context = Pick<Call<State>, 'state' | 'world'>;

const signed = z.object({ signature: z.base64(), timestamp: z.int(), network: z.enum(['mainnet', 'testnet']) });
const creation = signed.extend({ requestor: z.string(), confirmant: z.string() });
const response = signed.extend({
  requestId: z.string(),
  walletAddress: z.string(),
  status: z.enum(['confirmed', 'declined']),
});

/**
 * `Object.keys` gives plain strings; the cast restores the literal names, so that `people[from]`
 * type-checks.
 */
const names = Object.keys(people) as [keyof typeof people];
const asking = onNetwork.extend({
  from: z.enum(names),
  to: z.string(),
  message: z.string().optional(),
  /** Not before that wallet opens its stream. */
  whenWatched: z.boolean().optional(),
});
const expiry = z.object({ requestId: z.string() });
const dropping = z.object({ always: z.boolean().optional() });

/**
 * Compares parsed addresses, because one address can be written in several forms.
 */
const isOf = (text: string, address: Address) => readAddress(text).address.equals(address);

/**
 * Which side the wallet must be on for each `type` of the list route.
 */
const sides = { 'pending-incoming': ['confirmant'], 'pending-outgoing': ['requestor'] } as const;
const bothSides = ['requestor', 'confirmant'] as const;
type Sides = readonly (typeof bothSides)[number][];

/**
 * The network has to match too, since the same address can exist on both.
 */
const concerns = (question: Question, { address, network }: Located, as: Sides = bothSides) =>
  question.network === network && as.some((side) => isOf(question[side], address));

const send = (socket: WebSocket, event: string, data: object = {}) => socket.send(toJson({ event, data }));

/**
 * Reaches each stream of a wallet, once per socket even if the wallet is on both sides.
 */
function tell({ streams }: State, type: string, request: WalletRequest, whom?: Sides): void {
  for (const [socket, wallet] of streams) {
    if (concerns(request, wallet, whom)) send(socket, 'notification', { type, request });
  }
}

function ask({ state, world }: Context, question: Question): WalletRequest {
  const expiresAt = world.now() + LIFE_SECONDS;
  const request: WalletRequest = { requestId: randomUUID(), status: 'pending', ...question, expiresAt };
  state.requests.push(request);
  // The asking side isn't notified: it gets the request as the answer to its call.
  tell(state, 'new_request', request, ['confirmant']);
  return request;
}

function end(state: State, request: WalletRequest, status: Status): void {
  // Catches a second answer, and one that comes after the time is up.
  if (request.status !== 'pending') throw new Refusal(409, `The request is ${request.status} already`);
  request.status = status;
  // Confirmed and declined share one event; the status inside the request tells them apart.
  tell(state, status === 'expired' ? 'expired' : 'request_response', request);
}

/** All requests, once those whose time is up have expired. */
function current({ state, world }: Context): WalletRequest[] {
  for (const request of state.requests) {
    // A request made at 1000 expires at 1300 exactly. Ended ones are skipped, as `end` would throw
    // for them.
    if (request.status === 'pending' && request.expiresAt <= world.now()) end(state, request, 'expired');
  }
  return state.requests;
}

const pending = (context: Context, wallet: Located, as?: Sides) =>
  current(context).filter((request) => request.status === 'pending' && concerns(request, wallet, as));

/**
 * Expires overdue requests first, so a late answer finds its request as expired and `end` refuses
 * it.
 */
function find(context: Context, id: string): WalletRequest {
  const request = current(context).find(({ requestId }) => requestId === id);
  if (!request) throw new Refusal(404, 'There is no such request');
  return request;
}

/**
 * Asks the contract first. A wallet that isn't deployed can't answer, so the known people and
 * samples are searched next; undefined if neither has it.
 */
function keyOf(world: World, { address, network }: Located): Uint8Array | undefined {
  const { exitCode, stack } = world.ton[network].run(address, 'get_public_key', []);
  // The key comes as an integer, which drops leading zeros. One that starts with byte 0x05 prints
  // as 63 digits, and the padding restores 64, which is 32 bytes.
  if (exitCode <= 1 && stack[0]?.type === 'int') return fromHex(stack[0].value.toString(16).padStart(64, '0'));
  const known = [...Object.values(people), ...Object.values(sampleWallets)];
  return known.find(({ wallet }) => wallet.address.equals(address))?.keys.publicKey;
}

/**
 * The signature covers the SHA-256 of the fields joined by "|", so their order and the empty ones
 * count. Callers must include the timestamp, or it wouldn't be covered.
 */
function checkSignature(world: World, signer: string, body: z.infer<typeof signed>, fields: (string | number)[]): void {
  // Works both ways: at 1000, timestamps from 700 to 1300 pass.
  if (Math.abs(body.timestamp - world.now()) > LEEWAY_SECONDS) throw new Refusal(401, 'The time is too far off');
  const key = keyOf(world, { address: readAddress(signer).address, network: body.network });
  if (!key) throw new Refusal(401, 'The key of this wallet is not known');
  if (!isSignedBy(key, hash('sha256', fields.join('|'), 'buffer'), Buffer.from(body.signature, 'base64'))) {
    throw new Refusal(401, 'The signature is wrong');
  }
}

const walletInPath = ({ parameters }: Call<State>): Located => ({
  address: readAddress(parameters.address).address,
  network: networkInPath(parameters),
});

function watch(socket: WebSocket, call: Call<State>): void {
  const { state } = call;
  // Comes first, so that a socket that is cut at once doesn't use up the waiting questions.
  if (state.dropsAll) {
    socket.close();
    return;
  }
  const wallet = walletInPath(call);
  const due = state.waiting.filter((question) => concerns(question, wallet, ['confirmant']));
  // Removed before they are asked, so that the next stream doesn't ask them again.
  state.waiting = state.waiting.filter((question) => !due.includes(question));
  // This socket isn't registered yet, so it learns of these from `pending_requests` below and not
  // a second time as `new_request`.
  for (const question of due) ask(call, question);

  send(socket, 'connected');
  send(socket, 'pending_requests', { requests: pending(call, wallet) });
  // Registered last, so that no notification comes before `connected` and the first list.
  state.streams.set(socket, wallet);
  const heartbeat = setInterval(() => send(socket, 'heartbeat'), HEARTBEAT_MS);
  socket.on('message', (frame) => {
    // Frames are compared as exact text: the same JSON with a space in it is unknown.
    if (`${frame}` === '{"type":"ping"}') send(socket, 'pong');
    else if (`${frame}` === '{"type":"unsubscribe"}') state.streams.delete(socket);
    else send(socket, 'error', { message: 'Unknown frame' });
  });
  // Unsubscribing leaves the heartbeat running; only the close stops it.
  socket.on('close', () => {
    clearInterval(heartbeat);
    state.streams.delete(socket);
  });
}

/** Carries one wallet's question "is this your address?" to another, and the answer back. */
export const walletRequests = service({
  name: 'walletRequests',
  host: 'service',
  state: (): State => ({ requests: [], streams: new Map(), waiting: [], dropsAll: false }),
  routes: {
    'POST /wallet-request/create': (call) => {
      const body = readBody(creation, call);
      const { requestor, confirmant, timestamp, network } = body;
      // Called for its check alone. The address is stored as it was written, since that text is
      // what was signed.
      readAddress(confirmant);
      // At 1000 this joins to "WALLET_REQUEST_CREATE|requestor|confirmant||300|1000|", with the
      // two addresses in their places.
      const fields = ['WALLET_REQUEST_CREATE', requestor, confirmant, '', LIFE_SECONDS, timestamp, ''];
      checkSignature(call.world, requestor, body, fields);
      return ask(call, { network, requestor, confirmant });
    },
    'POST /wallet-request/respond': (call) => {
      const body = readBody(response, call);
      const { requestId, walletAddress, status, timestamp, network } = body;
      const fields = ['WALLET_REQUEST_RESPOND', requestId, walletAddress, status, '', timestamp];
      checkSignature(call.world, walletAddress, body, fields);
      // Looked up after the signature, so a wrongly signed call gets 401 whether or not the id
      // exists.
      const request = find(call, requestId);
      if (request.network !== network) throw new Refusal(404, 'The request is of the other network');
      if (!isOf(request.confirmant, readAddress(walletAddress).address)) {
        throw new Refusal(403, 'Another wallet was asked');
      }
      end(call.state, request, status);
      // The object that `end` has just changed, so the answer shows the new status.
      return { request };
    },
    'GET /wallet-request/:address/:network/list': (call) => {
      const wallet = walletInPath(call);
      const type = call.query.get('type');
      // Without a type, ended requests and both sides are included.
      if (type === null) return current(call).filter((request) => concerns(request, wallet));
      if (type !== 'pending-incoming' && type !== 'pending-outgoing') throw new Refusal(400, `No type is "${type}"`);
      return pending(call, wallet, sides[type]);
    },
  },
  sockets: { '/wallet-request/:address/:network/watch/ws': watch },
  controls: {
    /** Gives the record, unless the question waits. */
    walletRequest: (call: Call<State, z.input<typeof asking>>) => {
      const { from, to, message, whenWatched, ...body } = readBody(asking, call);
      const network = networkOf(body);
      readAddress(to);
      const requestor = people[from].wallet.address.toString({ bounceable: false, testOnly: network === 'testnet' });
      const question = { network, requestor, confirmant: to, message };
      // A copy, so that a later change of status doesn't alter what was given here.
      if (!whenWatched) return { ...ask(call, question) };
      call.state.waiting.push(question);
      // There is no id yet: `ask` makes it when the confirmant opens a stream.
      return { ...question, requestId: '' };
    },
    walletRequestExpire: (call: Call<State, z.input<typeof expiry>>) => {
      // Ends it as time would, so streams are told and an ended request gives 409. `expiresAt`
      // stays as it was.
      end(call.state, find(call, readBody(expiry, call).requestId), 'expired');
      return {};
    },
    /** Cuts the sockets. With `always`, every later one is closed as soon as it is open, until the next call. */
    walletRequestDrop: (call: Call<State, z.input<typeof dropping>>) => {
      const { state } = call;
      // Without `always` this is false, so a plain call also lifts an earlier ban.
      state.dropsAll = readBody(dropping, call).always ?? false;
      // `terminate` skips the closing handshake, so clients see a broken connection. The map is
      // cleared at once, without waiting for the close events.
      for (const socket of state.streams.keys()) socket.terminate();
      state.streams.clear();
      return {};
    },
    /** One address for each open stream, in the form in which a wallet names itself. */
    walletRequestStreams: ({ state }) =>
      [...state.streams.values()].map(({ address, network }) =>
        address.toString({ bounceable: false, testOnly: network === 'testnet' }),
      ),
  },
  onBlock(_block, state, world) {
    // Called for its effect: watchers hear of an expiry at the next block even if nobody asks for
    // a list.
    current({ state, world });
  },
});

/*
 * Holds a WebSocket to the service for one wallet, turns its JSON frames into typed events, and
 * opens a new socket when the old one closes, falls silent or takes no ping. The constructor and
 * `restart` enter through `#start`, whose callbacks lead to `#receive`, `#lose` and `#report`.
 * `#isConnected` and `#cancelRest` together decide whether a lost connection is retried at once or
 * later. Listeners are called synchronously and nothing is kept for those that come later, so add
 * them right after construction.
 */
import { z } from 'zod';
import { captureError, errorText, logger } from '@/core/log';
import { type Network, networkName } from '@/core/network';
import { device, type SocketDevice, SocketLine } from '@/sync/sockets/SocketLine';
import { parseAddress } from '@/ton/address';
import { ownAddress, readRequests, type WalletRequest } from './walletRequest';

/**
 * How long an attempt may take to open before the next one is planned.
 */
const CONNECT_MS = 5000;
/**
 * Any frame that is valid JSON starts this time anew, even a heartbeat or an unknown event.
 */
const SILENCE_MS = 30_000;
const PING_MS = 30_000;
const LONGEST_WAIT_MS = 30_000;
/** A lost connection is opened again at once, but only once in this time. */
const AT_ONCE_EVERY_MS = 5000;
/**
 * Caps the count, not the attempts: the eleventh failure in a row is logged as attempt 10 again,
 * and retries go on.
 */
const MOST_FAILURES = 10;

const { log, warn } = logger('wallet-requests');

/**
 * Never fails on valid JSON. `{"event":"pong"}` gets empty `data`, and a bare `5` becomes an event
 * with an empty name, which `#receive` logs as unknown.
 */
const frameSchema = z.object({ event: z.string(), data: z.record(z.string(), z.unknown()).catch({}) }).catch({
  event: '',
  data: {},
});

interface Events {
  connected: undefined;
  /** `type` is "new_request", "request_response" or "expired". */
  notification: { type: unknown; request: WalletRequest };
  /** All that wait, of both directions. */
  pending_requests: { requests: WalletRequest[] };
  /** Without `type` it is the service's own word. Nothing follows from it: a close decides. */
  error: { message: unknown; type?: 'certificate_error' | 'connection_error'; originalError?: unknown };
  /** Not for a silent socket that is replaced. */
  disconnected: undefined;
}

/** Follows one wallet's requests from its construction until `stop`, over as many connections as it takes. */
export class WalletRequestsWatcher {
  readonly normalizedAddress: string;

  readonly #line: SocketLine;
  readonly #surroundings: SocketDevice;
  /**
   * `on` puts a new array here instead of adding to the old one, so an emit under way finishes
   * with the listeners it began with.
   */
  readonly #listeners: { [Name in keyof Events]?: ((event: Events[Name]) => void)[] } = {};
  /**
   * Does nothing at first, because `#start` calls `#close` before any ping has been planned.
   */
  #cancelPing = () => {};
  /** There while a lost connection may not be opened at once. */
  #cancelRest: (() => void) | null = null;
  #failures = 0;
  /**
   * True from the opening of the socket, so earlier than the `connected` event, which waits for
   * the service's own frame.
   */
  #isConnected = false;
  #isStopped = false;

  /** `endpoint` is the base URL of the service. */
  constructor(endpoint: string, walletAddress: string, network: Network, surroundings = device) {
    // Throws before a socket is opened. Any form that can be parsed ends as the same text in the
    // URL.
    const address = parseAddress(walletAddress);
    if (!address) throw new Error(`Invalid wallet address format: ${walletAddress}`);
    this.normalizedAddress = ownAddress(address, network);
    const path = `/wallet-request/${encodeURIComponent(this.normalizedAddress)}/${networkName(network)}/watch/ws`;
    this.#line = new SocketLine(endpoint + path, surroundings);
    this.#surroundings = surroundings;
    this.#start();
  }

  get isConnected(): boolean {
    return this.#isConnected;
  }

  on<Name extends keyof Events>(name: Name, listener: (event: Events[Name]) => void): void {
    this.#listeners[name] = [...(this.#listeners[name] ?? []), listener] as never;
  }

  /**
   * Only tells the service. The socket stays open and is still replaced when lost; `stop` ends
   * that.
   */
  unsubscribe(): void {
    if (this.#isConnected) this.#send('unsubscribe', 'unsubscribe');
  }

  /**
   * The flag comes first, so that a close reported from here on opens nothing. The farewell must
   * go out before `#close`, which clears `#isConnected` and would turn it into a no-op.
   */
  stop(): void {
    if (this.#isStopped) return;
    log(`Stopping wallet requests watcher for: ${this.normalizedAddress}`);
    this.#isStopped = true;
    this.unsubscribe();
    this.#close();
    this.#endRest();
    this.#emit('disconnected', undefined);
  }

  /**
   * Works after `stop` too, with the listeners still in place. On a running watcher the rest after
   * a quick reconnect goes on.
   */
  restart(): void {
    log(`Restarting wallet requests watcher for: ${this.normalizedAddress}`);
    this.#isStopped = false;
    this.#failures = 0;
    this.#start();
  }

  /**
   * Closes what was there first, so one ping chain at most is running and `isConnected` is false
   * until the new socket opens.
   */
  #start(): void {
    log(`Connecting to wallet requests for: ${this.normalizedAddress}`);
    this.#close();
    this.#line.open({
      onOpen: () => {
        log(`Connected to wallet requests for: ${this.normalizedAddress}`);
        this.#pingLater();
        this.#heard();
      },
      onText: (text) => this.#receive(text),
      onClose: (code) => this.#lose(code),
      onError: (error) => this.#report(error),
    });
    this.#line.setTimer(CONNECT_MS, () => {
      warn('Connection timeout');
      this.#retryLater();
    });
  }

  #close(): void {
    this.#cancelPing();
    this.#line.close();
    this.#isConnected = false;
  }

  #lose(code: number): void {
    log(`WebSocket closed for wallet: ${this.normalizedAddress}, code: ${code}`);
    // Read before `#close` resets it. A connection that breaks after a minute is reopened at once;
    // if the new one opens and breaks 2 seconds later, the 5 seconds of rest still run and it has
    // to wait. An attempt that never opened waits as well.
    const wasConnected = this.#isConnected;
    this.#close();
    this.#emit('disconnected', undefined);
    // Checked after the emit, so a listener that calls `stop` on `disconnected` prevents the next
    // attempt.
    if (this.#isStopped) return;
    if (wasConnected && !this.#cancelRest) this.#retryAtOnce();
    else this.#retryLater();
  }

  #retryAtOnce(): void {
    warn('Connection lost: reconnecting immediately');
    this.#cancelRest = this.#surroundings.after(AT_ONCE_EVERY_MS, () => this.#endRest());
    this.#start();
  }

  #endRest(): void {
    this.#cancelRest?.();
    this.#cancelRest = null;
  }

  #retryLater(): void {
    this.#failures = Math.min(this.#failures + 1, MOST_FAILURES);
    const wait = this.#line.retryWithin(LONGEST_WAIT_MS, () => this.#start());
    warn(`Connection attempt failed. Reconnecting in ${wait} ms (attempt ${this.#failures})`);
  }

  /**
   * Clearing the failures also lets `#report` record the next outage, as it does so only at zero.
   */
  #heard(): void {
    this.#isConnected = true;
    this.#failures = 0;
    this.#line.setTimer(SILENCE_MS, () => {
      warn('Message timeout: restarting connection');
      this.#start();
    });
  }

  /**
   * The next ping is planned only once this one was sent. After a failed one the new socket's
   * `onOpen` begins the chain again.
   */
  #pingLater(): void {
    this.#cancelPing = this.#surroundings.after(PING_MS, () =>
      this.#send('ping', 'sendPing') ? this.#pingLater() : this.#start(),
    );
  }

  /** Answers whether the socket took it. */
  #send(type: string, step: string): boolean {
    try {
      this.#line.send({ type });
      return true;
    } catch (error) {
      captureError(error, `WalletRequestsWatcher:${step}`);
      warn(`Failed to send ${type}: ${errorText(error)}`);
      return false;
    }
  }

  #receive(text: string): void {
    const frame = parseFrame(text);
    if (!frame) return;
    // Text that isn't JSON has returned above, so it doesn't count as a sign of life.
    this.#heard();

    const { event, data } = frame;
    if (event === 'connected') {
      log(`Session established for wallet: ${this.normalizedAddress}`);
      this.#emit('connected', undefined);
    } else if (event === 'notification') {
      log(`Received notification for wallet: ${this.normalizedAddress}`);
      // Wrapped in a list to share the reader. A missing request gives an empty list without a
      // fault being recorded; an unreadable one is recorded and dropped, and no event follows.
      const [request] = readRequests(data.request ? [data.request] : []);
      if (request) this.#emit('notification', { type: data.type, request });
    } else if (event === 'pending_requests') {
      const requests = readRequests(data.requests);
      log(`Received ${requests.length} pending requests`);
      this.#emit('pending_requests', { requests });
    } else if (event === 'error') {
      warn(`Server error: ${JSON.stringify(data.message)}`);
      this.#emit('error', { message: data.message });
    } else if (event !== 'heartbeat' && event !== 'pong') warn(`Unknown event type: ${event}`);
  }

  /**
   * Doesn't reconnect: that is left to the close and to the timers. The listed keys are read even
   * where they are inherited or not enumerable, as an event's `type` and an Error's `message` are.
   */
  #report(originalError: unknown): void {
    // The event itself names its socket, which names the event's listeners.
    const error = JSON.stringify(originalError, ['type', 'message', 'code', 'reason']);
    warn(`WebSocket error for wallet ${this.normalizedAddress}: ${error}`);
    if (/OSStatus error -9847|certificate|SSL|TLS/.test(error)) {
      for (const line of certificateHints) warn(line);
      const message = 'Certificate validation failed. Check server SSL configuration.';
      this.#emit('error', { message, type: 'certificate_error', originalError });
      return;
    }
    const message = 'WebSocket connection error';
    // Once for an outage: a quarter of an hour without a network would push all else out of the log.
    if (this.#failures === 0) captureError(message, 'WalletRequestsWatcher:onError', { error });
    this.#emit('error', { message, type: 'connection_error', originalError });
  }

  #emit<Name extends keyof Events>(name: Name, event: Events[Name]): void {
    for (const listener of this.#listeners[name] ?? []) listener(event);
  }
}

const certificateHints = [
  'Certificate validation error detected. This may be due to:',
  '- Self-signed certificates on development server',
  '- Invalid certificate chain',
  '- Protocol mismatch (trying wss:// with HTTP server)',
];

/**
 * Undefined only for text that isn't JSON, since the schema has a fallback for every other shape.
 */
function parseFrame(text: string): z.infer<typeof frameSchema> | undefined {
  try {
    return frameSchema.parse(JSON.parse(text));
  } catch (error) {
    captureError(error, 'WalletRequestsWatcher:parseMessage');
    warn(`Failed to parse message: ${errorText(error)}`);
    return undefined;
  }
}

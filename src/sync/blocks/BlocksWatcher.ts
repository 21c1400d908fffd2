import { z } from 'zod';
import { captureError } from '@/core/log';

const CONNECT_MS = 5000;
const SILENCE_MS = 15_000;
const LONGEST_WAIT_MS = 5000;
/** So many blocks in a row below the cursor show that the cursor is wrong. */
const BLOCKS_TO_GO_BACK = 3;

const blockChangedSchema = z.looseObject({
  /** The accounts that the block changed, each with its last transaction in it. */
  changed: z.record(z.string(), z.looseObject({ hash: z.string(), lt: z.string() })),
  seqno: z.number(),
  /** Unix seconds. */
  lastUtime: z.number(),
});
/** One masterchain block. */
export type BlockChangedMessage = z.infer<typeof blockChangedSchema>;

interface Events {
  /** The stream is followed from this block on. Those between it and the last one reported are lost. */
  new_session: { seqno: number };
  /** The block right after the last one reported. */
  block: BlockChangedMessage;
  /** No new block for 15 seconds, whatever became of the connections meanwhile. */
  silence: undefined;
}

type Socket = Pick<WebSocket, 'onopen' | 'onclose' | 'onmessage' | 'close'>;

export interface Surroundings {
  openSocket(url: string): Socket;
  /** Gives what cancels it. */
  after(milliseconds: number, run: () => void): () => void;
  /** From 0 up to, but not including, 1. */
  random(): number;
}

const device: Surroundings = {
  openSocket: (url) => new WebSocket(url),
  after(milliseconds, run) {
    const timer = setTimeout(run, milliseconds);
    return () => clearTimeout(timer);
  },
  random: Math.random,
};

/** Follows the blocks of one network from its construction until `stop`, over as many connections as it takes. */
export class BlocksWatcher {
  /** Kept over reconnections: a stream that goes on with the next block goes on with the session. */
  cursor: { first: { seqno: number }; current: { seqno: number } } | null = null;

  readonly #url: string;
  readonly #surroundings: Surroundings;
  readonly #listeners: { [Name in keyof Events]: ((event: Events[Name]) => void)[] } = {
    new_session: [],
    block: [],
    silence: [],
  };
  #socket: Socket | null = null;
  /** Of the one pending timer: time-out, silence or wait. */
  #cancelTimer = () => {};
  #cancelSilence = () => {};
  /** The last run of rising numbers below the cursor. */
  #below = { seqno: 0, count: 0 };
  #hasDelivered = false;
  #isStopped = false;

  /** `endpoint` is the base URL of the network's API server. */
  constructor(endpoint: string, surroundings = device) {
    this.#url = `${endpoint.replace(/^http/, 'ws')}/block/watch/changed`;
    this.#surroundings = surroundings;
    this.#awaitBlock();
    this.#start();
  }

  on<Name extends keyof Events>(name: Name, listener: (event: Events[Name]) => void): void {
    this.#listeners[name].push(listener);
  }

  stop(): void {
    this.#isStopped = true;
    this.#cancelSilence();
    this.#close();
  }

  #start(): void {
    if (this.#isStopped) return;
    this.#close();
    const socket = this.#surroundings.openSocket(this.#url);
    this.#socket = socket;
    this.#setTimer(CONNECT_MS, () => this.#retryLater());

    // A socket that was replaced has no say any more.
    const whileCurrent =
      <Event>(handle: (event: Event) => void) =>
      (event: Event) => {
        if (this.#socket === socket) handle(event);
      };
    socket.onopen = whileCurrent(() => this.#awaitMessage());
    socket.onmessage = whileCurrent(({ data }: MessageEvent) => this.#receive(data));
    socket.onclose = whileCurrent(() => {
      if (!this.#hasDelivered) return this.#retryLater();
      this.#hasDelivered = false;
      this.#start();
    });
  }

  #close(): void {
    this.#cancelTimer();
    const socket = this.#socket;
    this.#socket = null;
    try {
      socket?.close();
    } catch {
      // It was never open.
    }
  }

  #retryLater(): void {
    this.#close();
    this.#setTimer(Math.floor(this.#surroundings.random() * (LONGEST_WAIT_MS + 1)), () => this.#start());
  }

  #awaitMessage(): void {
    this.#setTimer(SILENCE_MS, () => this.#start());
  }

  #awaitBlock(): void {
    this.#cancelSilence();
    this.#cancelSilence = this.#surroundings.after(SILENCE_MS, () => this.#emit('silence', undefined));
  }

  #setTimer(milliseconds: number, run: () => void): void {
    this.#cancelTimer();
    this.#cancelTimer = this.#surroundings.after(milliseconds, run);
  }

  #receive(data: unknown): void {
    if (typeof data !== 'string') return;
    const message = blockChangedSchema.safeParse(parseJson(data)).data;
    if (!message) return;
    this.#hasDelivered = true;
    this.#awaitMessage();

    const { seqno } = message;
    const current = this.cursor?.current.seqno;
    if (current !== undefined && seqno <= current && !this.#isChainBelow(seqno, current)) return;
    this.#below = { seqno: 0, count: 0 };
    this.#awaitBlock();
    if (this.cursor && seqno === this.cursor.current.seqno + 1) {
      this.cursor.current = { seqno };
      this.#emit('block', message);
    } else {
      this.cursor = { first: { seqno }, current: { seqno } };
      this.#emit('new_session', { seqno });
    }
  }

  /** After one wild number, or on a chain that began anew, all real blocks lie below the cursor. */
  #isChainBelow(seqno: number, current: number): boolean {
    if (seqno === current || seqno === this.#below.seqno) return false;
    this.#below = { seqno, count: seqno > this.#below.seqno ? this.#below.count + 1 : 1 };
    return this.#below.count >= BLOCKS_TO_GO_BACK;
  }

  #emit<Name extends keyof Events>(name: Name, event: Events[Name]): void {
    for (const listener of this.#listeners[name]) listener(event);
  }
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch (error) {
    captureError(error, 'BlocksWatcher:parseMessage');
    return undefined;
  }
}

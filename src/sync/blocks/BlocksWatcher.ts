import { z } from 'zod';
import { captureError } from '@/core/log';
import { device, type SocketDevice, SocketLine } from '../sockets/SocketLine';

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

/** Follows the blocks of one network from its construction until `stop`, over as many connections as it takes. */
export class BlocksWatcher {
  /** Kept over reconnections: a stream that goes on with the next block goes on with the session. */
  cursor: { first: { seqno: number }; current: { seqno: number } } | null = null;

  readonly #line: SocketLine;
  readonly #surroundings: SocketDevice;
  readonly #listeners: { [Name in keyof Events]: ((event: Events[Name]) => void)[] } = {
    new_session: [],
    block: [],
    silence: [],
  };
  #cancelSilence = () => {};
  /** The last run of rising numbers below the cursor. */
  #below = { seqno: 0, count: 0 };
  #hasDelivered = false;

  /** `endpoint` is the base URL of the network's API server. */
  constructor(endpoint: string, surroundings = device) {
    this.#line = new SocketLine(`${endpoint}/block/watch/changed`, surroundings);
    this.#surroundings = surroundings;
    this.#awaitBlock();
    this.#start();
  }

  on<Name extends keyof Events>(name: Name, listener: (event: Events[Name]) => void): void {
    this.#listeners[name].push(listener);
  }

  stop(): void {
    this.#cancelSilence();
    this.#line.close();
  }

  #start(): void {
    this.#line.open({
      onOpen: () => this.#awaitMessage(),
      onText: (text) => this.#receive(text),
      onClose: () => {
        if (!this.#hasDelivered) return this.#retryLater();
        this.#hasDelivered = false;
        this.#start();
      },
    });
    this.#line.setTimer(CONNECT_MS, () => this.#retryLater());
  }

  #retryLater(): void {
    this.#line.retryWithin(LONGEST_WAIT_MS, () => this.#start());
  }

  #awaitMessage(): void {
    this.#line.setTimer(SILENCE_MS, () => this.#start());
  }

  #awaitBlock(): void {
    this.#cancelSilence();
    this.#cancelSilence = this.#surroundings.after(SILENCE_MS, () => this.#emit('silence', undefined));
  }

  #receive(text: string): void {
    const message = blockChangedSchema.safeParse(parseJson(text)).data;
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

import { z } from 'zod';
import { type BackoffClock, createBackoff, realClock } from '@/core/calls/backoff';
import { captureError, errorText, logger } from '@/core/log';
import { tolerantList } from '@/core/service/schemas';
import { readJson, storage } from '@/core/stores/storage';
import { defaultTtl, postToBridge, type SealedResponse } from './sendTonConnectResponse';

const KEY = 'connectKeptAnswers';

const answerCodec = z.object({
  from: z.string(),
  to: z.string(),
  message: z.string(),
  /** In milliseconds. Nobody waits for it any more. */
  until: z.number(),
  /** The hash of a transfer. The answer is true only once that has landed. */
  landing: z.string().optional(),
  /** What is true once it can't land any more. All tries of one request have the same. */
  refusal: z.string().optional(),
});
type KeptAnswer = z.infer<typeof answerCodec>;

/** After that no app waits for an answer. */
const LONGEST_MS = 24 * 3_600_000;

/** In the store that a switch of network leaves alone: what was asked on one is still waited for. */
const read = () => readJson(storage, KEY, tolerantList(answerCodec)) ?? [];

/** A full device stops no answer: it is posted for as long as the process lives. */
function write(answers: readonly KeptAnswer[]): void {
  try {
    if (answers.length > 0) storage.set(KEY, JSON.stringify(answers));
    else storage.delete(KEY);
  } catch (error) {
    captureError(error, 'keptAnswers');
  }
}

const drop = (text: string) => write(read().filter(({ message }) => message !== text));

const { warn } = logger('tonconnect');

/**
 * Posts each answer until the bridge has taken it: an app that hears nothing has its user pay again. It tries for as long
 * as the bridge holds one, and again at each return and restart of a day, since many a phone puts the wallet to sleep right
 * after a payment. A copy does no harm: apps go by the request's id.
 */
export function createKeptAnswers(clock: BackoffClock & { now(): number } = { ...realClock, now: () => Date.now() }) {
  const retry = createBackoff({ clock, onError: (_, error) => warn(`Answer not taken: ${errorText(error)}`) });
  let round = new AbortController();
  /** By their text. A full device has none of them stored. */
  const underWay = new Map<string, KeptAnswer>();
  /** By their text: what is prepared for requests that this process will answer by itself. */
  const own = new Set<string>();

  const keep = (answer: KeptAnswer) =>
    write([...read().filter(({ message, until }) => message !== answer.message && until > clock.now()), answer]);

  async function deliver(answer: KeptAnswer): Promise<void> {
    const { signal } = round;
    const until = Math.min(answer.until, clock.now() + defaultTtl * 1000);
    underWay.set(answer.message, answer);
    const post = async () => clock.now() < until && postToBridge(answer).then(() => true);
    // What isn't taken is left to the next round.
    if (!(await retry('answer', post, { signal }).catch(() => false))) return;
    underWay.delete(answer.message);
    drop(answer.message);
  }

  /** Ends once it is taken or waits for the next `takeUp`. Never rejects. */
  function send({ from, to, message }: SealedResponse): Promise<void> {
    const answer = { from, to, message, until: clock.now() + LONGEST_MS };
    keep(answer);
    return deliver(answer);
  }

  return {
    send,

    /** What to say if the process ends before the outcome of the transfer with this hash is known. Gives what forgets it. */
    prepare(landing: string, sealed: SealedResponse, refusal: SealedResponse): () => void {
      own.add(sealed.message);
      keep({ ...sealed, refusal: refusal.message, landing, until: clock.now() + LONGEST_MS });
      return () => drop(sealed.message);
    },

    /** A transfer has landed, or never will, and nobody may have waited for it. */
    onOutcome(hash: string, hasLanded: boolean): void {
      const stored = read();
      const prepared = stored.find(({ landing, message }) => landing === hash && !own.has(message));
      if (!prepared) return;
      const { refusal, message } = prepared;
      const otherTries = stored.filter((other) => refusal && other.refusal === refusal && other.message !== message);
      if (hasLanded) {
        void send(prepared);
        for (const other of otherTries) drop(other.message);
      } else {
        if (refusal && otherTries.length === 0) void send({ ...prepared, message: refusal });
        drop(message);
      }
    },

    /** Posts at once whatever is left, instead of waiting on, and forgets what never came to be true. */
    takeUp(): void {
      round.abort();
      round = new AbortController();
      const stored = read().filter(({ until }) => until > clock.now());
      write(stored);
      for (const answer of stored) if (!answer.landing) underWay.set(answer.message, answer);
      for (const answer of underWay.values()) void deliver(answer);
    },
  };
}

export const keptAnswers = createKeptAnswers();

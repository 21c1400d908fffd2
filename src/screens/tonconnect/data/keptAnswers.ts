import { z } from 'zod';
import { type BackoffClock, createBackoff, realClock } from '@/core/calls/backoff';
import { captureError, errorText, logger } from '@/core/log';
import { tolerantList } from '@/core/service/schemas';
import { readJson, storagePersistence } from '@/core/stores/storage';
import { defaultTtl, postToBridge, type SealedResponse } from './sendTonConnectResponse';

const KEY = 'connectKeptAnswers';

const answerCodec = z.object({
  from: z.string(),
  to: z.string(),
  message: z.string(),
  /** In milliseconds. Nobody waits for it any more. */
  until: z.number(),
});
type KeptAnswer = z.infer<typeof answerCodec>;

const read = () => readJson(storagePersistence, KEY, tolerantList(answerCodec)) ?? [];
const write = (answers: readonly KeptAnswer[]) =>
  answers.length > 0 ? storagePersistence.set(KEY, JSON.stringify(answers)) : storagePersistence.delete(KEY);

const { warn } = logger('tonconnect');

/**
 * Posts each answer until the bridge has taken it or its time is over, also after a restart: an app that hears nothing has
 * its user pay again. A copy does no harm, since apps go by the request's id.
 */
export function createKeptAnswers(clock: BackoffClock & { now(): number } = { ...realClock, now: () => Date.now() }) {
  const retry = createBackoff({ clock, onError: (_, error) => warn(`Answer not taken: ${errorText(error)}`) });
  let round = new AbortController();

  async function deliver(answer: KeptAnswer, { signal }: AbortController): Promise<void> {
    const post = async () => {
      if (clock.now() < answer.until) await postToBridge(answer);
      else captureError(new Error('Answer never taken'), 'keptAnswers');
    };
    try {
      await retry('answer', post, { signal });
      write(read().filter(({ message }) => message !== answer.message));
    } catch (error) {
      // Otherwise the next round has it.
      if (!signal.aborted) captureError(error, 'keptAnswers');
    }
  }

  return {
    send(sealed: SealedResponse): void {
      const answer = { ...sealed, until: clock.now() + defaultTtl * 1000 };
      try {
        write([...read(), answer]);
      } catch (error) {
        captureError(error, 'keptAnswers');
      }
      void deliver(answer, round);
    },

    /** Posts at once whatever is left, instead of waiting on. */
    takeUp(): void {
      round.abort();
      round = new AbortController();
      for (const answer of read()) void deliver(answer, round);
    },
  };
}

export const keptAnswers = createKeptAnswers();

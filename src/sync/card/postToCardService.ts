import { z } from 'zod';
import { readAnswer } from '@/core/service/schemas';
import { settings } from '@/core/settings';
import { type HttpAnswer, HttpError, sendRequest } from '@/ton/client/http';

/** Only so that a dead connection doesn't hold a poll or a button for ever. */
const LONGEST_CALL_MS = 20_000;

/** Where the card service's API is, with its scheme. */
export const nuvelaEndpoint = (isTestnet: boolean): string =>
  isTestnet ? settings.NUVELA_STAGE_API_URL : settings.NUVELA_API_URL;

/** One call, never repeated. Raises an `HttpError` for any status but 2xx. A token goes into the body. */
export const postToCardService = (
  path: string,
  body: unknown,
  isTestnet: boolean,
  timeout = LONGEST_CALL_MS,
): Promise<HttpAnswer> =>
  sendRequest(
    {
      url: nuvelaEndpoint(isTestnet) + path,
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
    },
    { timeout },
  );

const answerSchema = z.object({ ok: z.boolean() });

/** For answers that are taken unchecked. Raises `failure` unless the answer says "ok". */
export function accepted<Answer>({ body }: HttpAnswer, failure: string): Answer {
  if (!readAnswer(answerSchema, body, failure).ok) throw new Error(failure);
  return body as Answer;
}

/** The status of a refused call. 401 means that the token is no longer accepted. */
export const statusOf = (error: unknown): number | undefined =>
  error instanceof HttpError ? (error.status ?? undefined) : undefined;

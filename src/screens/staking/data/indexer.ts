import type { z } from 'zod';
import { readAnswer } from '@/core/service/schemas';
import { settings } from '@/core/settings';
import { HttpError, type HttpRequest, sendRequest } from '@/ton/client/http';

interface Question {
  /** Makes it a POST. */
  body?: object;
  /** In milliseconds. */
  timeout?: number;
  /** The message of the error for any status but 200. */
  failed: string;
  /** The same for an answer that isn't what the schema says. */
  invalid: string;
}

/** Asks the service that follows the nominator pools and the elections. */
export async function askIndexer<Schema extends z.ZodType>(
  path: string,
  schema: Schema,
  { body, timeout = 10_000, failed, invalid }: Question,
): Promise<z.output<Schema>> {
  const url = settings.STAKING_INDEXER_URL + path;
  const request: HttpRequest = body
    ? { url, method: 'POST', headers: { 'content-type': 'application/json' }, body: JSON.stringify(body) }
    : { url, method: 'GET', headers: {} };
  const answer = await sendRequest(request, { timeout }).catch((error) => {
    if (error instanceof HttpError && error.status !== null) return error;
    throw error;
  });
  if (answer.status !== 200) throw new HttpError(failed, answer.status);
  return readAnswer(schema, answer.body, invalid);
}

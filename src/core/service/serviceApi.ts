import type { z } from 'zod';
import { HttpError } from '@/ton/client/http';
import '../stores/json';
import { settings } from '../settings';
import { readAnswer } from './schemas';

interface CallOptions {
  /** In milliseconds; 5000 unless given. */
  timeout?: number;
  signal?: AbortSignal;
  /** The message of the error for an answer that isn't what the schema says. */
  invalid?: string;
  /** Raises for the other statuses of success too. */
  needsStatus200?: boolean;
}

/**
 * Reads from the maker's service. Raises when the request fails, takes too long, is answered with any status but 2xx, or
 * with what the schema refuses. A definite no (status 204, or the JSON `null`) reads as null: a caller to whom that is an
 * answer makes the schema nullable.
 */
export const getFromService = <Schema extends z.ZodType>(path: string, schema: Schema, options?: CallOptions) =>
  call(path, schema, options, {});

/** Like `getFromService`, with a JSON body. */
export const postToService = <Schema extends z.ZodType>(
  path: string,
  body: unknown,
  schema: Schema,
  options?: CallOptions,
) =>
  call(path, schema, options, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(body),
  });

async function call<Schema extends z.ZodType>(
  path: string,
  schema: Schema,
  { timeout = 5000, signal, invalid = `Invalid response data for ${path}`, needsStatus200 }: CallOptions = {},
  request: RequestInit,
): Promise<z.output<Schema>> {
  const limit = AbortSignal.timeout(timeout);
  const response = await fetch(settings.SERVICE_URL + path, {
    ...request,
    signal: signal ? AbortSignal.any([limit, signal]) : limit,
  });
  const { ok, status } = response;
  if (needsStatus200 ? status !== 200 : !ok) {
    const said = await response.text().catch(() => undefined);
    throw new HttpError(`${path} answered with status ${status}`, status, said && (asJson(said) ?? said));
  }
  const text = await response.text();
  return readAnswer(schema, status === 204 ? null : asJson(text), invalid);
}

function asJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

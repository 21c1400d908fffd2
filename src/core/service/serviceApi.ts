import type { z } from 'zod';
import '../stores/json';
import { settings } from '../settings';

interface CallOptions {
  /** In milliseconds; 5000 unless given. */
  timeout?: number;
  signal?: AbortSignal;
  /** Raises for a text that isn't JSON, such as an error page. For questions to which null is a "no" that is kept. */
  needsJson?: boolean;
}

/**
 * Reads from the maker's service. Null when the answer isn't what the schema says; a request that fails, takes too long
 * or is answered with any status but 2xx raises.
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
  { timeout = 5000, signal, needsJson = false }: CallOptions = {},
  request: RequestInit,
): Promise<z.output<Schema> | null> {
  const limit = AbortSignal.timeout(timeout);
  const response = await fetch(settings.SERVICE_URL + path, {
    ...request,
    signal: signal ? AbortSignal.any([limit, signal]) : limit,
  });
  if (!response.ok) throw new Error(`${path} answered with status ${response.status}`);
  const text = await response.text();
  return schema.safeParse(asJson(text, needsJson)).data ?? null;
}

function asJson(text: string, needsJson: boolean): unknown {
  try {
    return JSON.parse(text);
  } catch (error) {
    if (text && needsJson) throw error;
    return undefined;
  }
}

/** The form of `fetch`. */
export type HttpAdapter = (url: string, init: RequestInit) => Promise<Response>;

export interface HttpRequest {
  url: string;
  method: 'GET' | 'POST';
  headers: Record<string, string>;
  body?: string;
}

export interface HttpAnswer {
  status: number;
  /** The parsed JSON, or the text itself when it is no JSON. */
  body: unknown;
  /** Of whoever has answered: a redirect may lead to another host. */
  url: string;
}

/** No usable answer came: no connection, too late, or a status outside 200 to 299 (then `status` says which). */
export class HttpError extends Error {
  readonly status: number | null;
  /** What came with the status, as in `HttpAnswer`. It may say why. */
  readonly body: unknown;

  constructor(message: string, status: number | null = null, body?: unknown) {
    super(message);
    this.name = 'HttpError';
    this.status = status;
    this.body = body;
  }
}

/** A server has understood and says no. Asking again changes nothing, unless it was only too slow or too busy. */
export function isRefusal(error: unknown): error is HttpError {
  const status = error instanceof HttpError ? (error.status ?? 0) : 0;
  return status >= 400 && status < 500 && status !== 408 && status !== 429;
}

/** Nobody has answered: there is no connection, or it took too long. */
export const isUnanswered = (error: unknown): boolean =>
  error instanceof TypeError ||
  (error instanceof HttpError && error.status === null) ||
  (error instanceof Error && error.name === 'TimeoutError');

/**
 * Milliseconds to wait between attempts, where a server may lack the block that another has just named: those behind one
 * address get it within a second or so of each other.
 */
export const CATCH_UP_MS = [250, 500, 1000];

/** Asks until the answer can't come from such a server, or that excuse has lasted too long. Gives the last one. */
export async function askUntilCurrent<Answer>(
  ask: () => Promise<Answer>,
  isCurrent: (answer: Answer) => boolean,
  wait: (milliseconds: number, signal?: AbortSignal) => Promise<void>,
  signal?: AbortSignal,
): Promise<Answer> {
  let answer = await ask();
  for (const pause of CATCH_UP_MS) {
    if (isCurrent(answer) || signal?.aborted) break;
    await wait(pause, signal);
    if (signal?.aborted) break;
    answer = await ask();
  }
  return answer;
}

/** Sends one request. The time-out (milliseconds) runs until the whole body is there. */
export async function sendRequest(
  request: HttpRequest,
  options: { timeout: number; httpAdapter?: HttpAdapter },
): Promise<HttpAnswer> {
  const { url, ...init } = request;
  const adapter: HttpAdapter = options.httpAdapter ?? ((input, rest) => fetch(input, rest));
  const controller = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;

  // An adapter may ignore the signal, so the time-out is raced as well.
  const late = new Promise<never>((_, reject) => {
    timer = setTimeout(() => {
      reject(new HttpError(`No answer within ${options.timeout} ms`));
      controller.abort();
    }, options.timeout);
  });
  const answer = async () => {
    const response = await adapter(url, { ...init, signal: controller.signal });
    if (response.status < 200 || response.status > 299) {
      const body = await response.text().then(parseBody, () => undefined);
      throw new HttpError(`Request failed with status ${response.status}`, response.status, body);
    }
    return { status: response.status, body: parseBody(await response.text()), url: response.url || url };
  };

  try {
    return await Promise.race([answer(), late]);
  } finally {
    clearTimeout(timer);
  }
}

function parseBody(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

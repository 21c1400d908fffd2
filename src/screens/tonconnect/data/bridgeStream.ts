import { createParser } from 'eventsource-parser';
import { type After, after } from '@/core/calls/after';
import { type BackoffClock, realClock } from '@/core/calls/backoff';
import { errorText, logger } from '@/core/log';
import { bridgeUrl } from './sendTonConnectResponse';

const REOPEN_MS = 5000;
const MOST_REOPENINGS = 1000;
/** Three heartbeats. A connection that has died, as when the phone changes networks, reports no error. */
const SILENCE_MS = 35_000;

export interface BridgeEvent {
  id?: string;
  data: string;
}

interface Listener {
  /** The wallet's side of each session. */
  sessionIds: readonly string[];
  /** Is asked at each opening. */
  lastEventId(): string | undefined;
  onEvent(event: BridgeEvent): void;
}

interface BridgeDevice {
  clock: Pick<BackoffClock, 'wait'>;
  after: After;
  fetch(url: string, init: RequestInit): Promise<Response>;
}

const { warn } = logger('tonconnect');

/**
 * Gives what listens to the bridge until its signal aborts. A stream that fails, ends or falls silent is opened again, within
 * one allowance for all of them. It reads with `fetch`, since a browser's `EventSource` would reconnect by rules of its own.
 */
export function createBridgeStream(
  surroundings: BridgeDevice = { clock: realClock, after, fetch: (url, init) => fetch(url, init) },
) {
  let reopenings = 0;

  async function read({ sessionIds, lastEventId, onEvent }: Listener, signal: AbortSignal, onHeard: () => void) {
    const last = lastEventId();
    const resume = last ? `&last_event_id=${encodeURIComponent(last)}` : '';
    const url = `${bridgeUrl}/events?client_id=${sessionIds.join(',')}${resume}`;
    const { ok, status, body } = await surroundings.fetch(url, { headers: { Accept: 'text/event-stream' }, signal });
    if (!ok || !body) throw new Error(`Status ${status}`);

    const parser = createParser({
      onEvent({ id, event = 'message', data }) {
        if (event === 'message' && data !== 'heartbeat' && !signal.aborted) onEvent({ id, data });
      },
    });
    const decoder = new TextDecoder();
    const reader = body.getReader();
    for (let chunk = await reader.read(); !chunk.done; chunk = await reader.read()) {
      onHeard();
      parser.feed(decoder.decode(chunk.value, { stream: true }));
    }
  }

  async function readUntilSilent(listener: Listener, closing: AbortSignal): Promise<void> {
    const connection = new AbortController();
    const cut = () => connection.abort();
    let callOff = surroundings.after(SILENCE_MS, cut);
    closing.addEventListener('abort', cut);
    try {
      await read(listener, connection.signal, () => {
        callOff();
        callOff = surroundings.after(SILENCE_MS, cut);
      });
    } finally {
      callOff();
      closing.removeEventListener('abort', cut);
      cut();
    }
  }

  return async function listen(listener: Listener, signal: AbortSignal): Promise<void> {
    for (;;) {
      await readUntilSilent(listener, signal).catch(
        (error) => signal.aborted || warn(`Stream failed: ${errorText(error)}`),
      );
      if (signal.aborted || reopenings >= MOST_REOPENINGS) return;
      await surroundings.clock.wait(REOPEN_MS, signal);
      if (signal.aborted) return;
      reopenings++;
    }
  };
}

import { createParser } from 'eventsource-parser';
import { type BackoffClock, realClock } from '@/core/calls/backoff';
import { errorText, logger } from '@/core/log';
import { bridgeUrl } from './sendTonConnectResponse';

const REOPEN_MS = 5000;
const MOST_REOPENINGS = 1000;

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

interface Surroundings {
  clock: Pick<BackoffClock, 'wait'>;
  fetch(url: string, init: RequestInit): Promise<Response>;
}

const { warn } = logger('tonconnect');

/**
 * Gives what listens to the bridge until its signal aborts. A stream that fails or ends is opened again, within one allowance
 * for all of them. It reads with `fetch`, since a browser's `EventSource` would reconnect by rules of its own.
 */
export function createBridgeStream(
  surroundings: Surroundings = { clock: realClock, fetch: (url, init) => fetch(url, init) },
) {
  let reopenings = 0;

  async function read({ sessionIds, lastEventId, onEvent }: Listener, signal: AbortSignal): Promise<void> {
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
      parser.feed(decoder.decode(chunk.value, { stream: true }));
    }
  }

  return async function listen(listener: Listener, signal: AbortSignal): Promise<void> {
    for (;;) {
      await read(listener, signal).catch((error) => signal.aborted || warn(`Stream failed: ${errorText(error)}`));
      if (signal.aborted || reopenings >= MOST_REOPENINGS) return;
      await surroundings.clock.wait(REOPEN_MS, signal);
      if (signal.aborted) return;
      reopenings++;
    }
  };
}

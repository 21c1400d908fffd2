import { z } from 'zod';
import { warn } from '@/core/log';
import type { PageMessage } from '@/platform/pageView/types';
import type { EngineAnswer, InjectEngine } from '../../engine/InjectEngine';
import { dispatchQuillonBridgeResponse, dispatchResponse } from '../interfaces/responses';
import { readPageCall } from './pageCall';
import { isOwnPage, type PageHost } from './pageHost';
import { processWebViewMessage } from './processWebViewMessage';

/** What the opener of a view adds to it. It belongs to the source's exact origin. */
export interface PageChannels {
  /** Runs before the page's scripts, after the interfaces. */
  beforeLoadScript?: string;
  /** Hears each message first. */
  onMessage?(message: PageMessage): void;
  /** Script and handler are for every page that the view comes to. They hold no secret, and judge each sender. */
  followsAddress?: boolean;
  /** Answers the requests that nobody else has claimed. */
  injectionEngine?: Pick<InjectEngine, 'name' | 'execute'>;
}

/** Hands a message to the opener, then to the app's own methods, then to the engine. */
export async function routeMessage(message: PageMessage, host: PageHost, channels: PageChannels): Promise<void> {
  const { text, address, reply } = message;
  const { onMessage, followsAddress, injectionEngine: engine } = channels;
  const isOwn = isOwnPage(address, host);
  if (isOwn || followsAddress) onMessage?.(message);

  const call = readPageCall(text);
  if (!call || processWebViewMessage({ call, host, address, reply })) return;
  const { id, data } = call;
  if (!engine || !isOwn || id === undefined) return;

  const answer = await engine.execute(data).catch((): EngineAnswer => {
    warn('Failed to execute a request of a page');
    return { type: 'error', message: 'Unknown error' };
  });
  if (engine.name === 'quillon-bridge') dispatchQuillonBridgeResponse(reply, { id, data: toBridgeAnswer(answer) });
  else dispatchResponse(reply, { id, data: answer });
}

const sent = z.object({ state: z.literal('sent'), result: z.unknown() });

function toBridgeAnswer(answer: EngineAnswer) {
  if (answer.type !== 'ok') return { type: 'error', error: { code: 100, message: 'Unknown error' } };
  const outcome = sent.safeParse(answer.data).data;
  return outcome
    ? { type: 'success', result: outcome.result }
    : { type: 'error', error: { code: 300, message: 'Transaction rejected' } };
}

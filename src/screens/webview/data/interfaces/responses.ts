/*
 * Turns an answer of the app into a script that calls __response on the page's global of the given
 * name. Values pass through toScriptLiteral, and the type of the data decides how the page reads
 * it.
 */
import type { PageMessage } from '@/platform/pageView/types';
import { toScriptLiteral } from '@/tonconnect/pageScript';

/** Of the message that is answered. */
export type Reply = PageMessage['reply'];

/**
 * The data has to be truthy: the page passes over null, 0, false or empty text, and keeps the
 * callback waiting.
 */
interface AnswerById {
  id: number;
  data: unknown;
}

const respond = (reply: Reply, name: string, ...answer: [unknown?]): void =>
  reply(`window[${toScriptLiteral(name)}].__response(${answer.map(toScriptLiteral).join()}); true;`);

export const dispatchResponse = (reply: Reply, answer: AnswerById) => respond(reply, 'quillon-x', answer);

export const dispatchQuillonBridgeResponse = (reply: Reply, answer: AnswerById) =>
  respond(reply, 'quillon-bridge', answer);

export const dispatchAuthResponse = (reply: Reply, data: { isAuthenticated: boolean; lastAuthTime?: number }) =>
  respond(reply, 'quillon-auth', { data });

export const dispatchLockAppWithAuthResponse = (reply: Reply, data: { isSecured: boolean; lastAuthTime?: number }) =>
  respond(reply, 'quillon-auth', { data });

/**
 * A bare number, by which the page tells this answer from the other two of "quillon-auth".
 */
export const dispatchLastAuthTimeResponse = (reply: Reply, time: number) =>
  respond(reply, 'quillon-auth', { data: time });

export const dispatchWalletResponse = (reply: Reply, { result }: { result: unknown }) =>
  respond(reply, 'dapp-wallet', { data: result });

/**
 * Sent without an argument, which makes the page run its newest callback.
 */
export const dispatchMainButtonResponse = (reply: Reply) => respond(reply, 'main-button');

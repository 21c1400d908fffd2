import { z } from 'zod';
import { captureError } from '@/core/log';
import { findSession } from '@/sync/tonconnect/connectedApps';
import { setLastEventId } from '@/sync/tonconnect/stores';
import { type AskedWallet, membersOf } from '@/tonconnect/checks';
import type { PendingConnectRequest } from '@/tonconnect/connectRecords';
import { ErrorCodes, requestIdCodec, SendTransactionError, tonconnectRpcReqScheme } from '@/tonconnect/protocol';
import type { BridgeEvent } from './bridgeStream';
import { fileRequest, pendingRequestsOf } from './pendingRequests';
import { addressOf, remoteRequest } from './remoteRequest';
import { admitRequest } from './serveRequest';
import { disconnectApp, endSession, openMessage, sendTo } from './sessions';

const envelopeCodec = z.object({ from: z.string(), message: z.string() });

type ShowError = (message: string) => void;

/** Takes one event of a wallet's stream: answers what needs no user, and files the rest. Never raises. */
export function handleMessage({ id, data }: BridgeEvent, wallet: AskedWallet, showError: ShowError): void {
  try {
    if (id) setLastEventId(addressOf(wallet), id);
    takeEnvelope(envelopeCodec.parse(JSON.parse(data)), wallet, showError);
  } catch (error) {
    captureError(error, 'useHandleMessage:main');
  }
}

function takeEnvelope({ from, message }: z.infer<typeof envelopeCodec>, wallet: AskedWallet, showError: ShowError) {
  const address = addressOf(wallet);
  const found = findSession(address, from);
  if (!found) return;
  const { session, connectedApp: app } = found;
  const opened = openMessage(session, message);
  const id = requestIdCodec.parse(membersOf(opened).id);
  const fail = (code: keyof typeof ErrorCodes, text: string) =>
    sendTo(session, new SendTransactionError(id, ErrorCodes[code], text));

  const question = tonconnectRpcReqScheme.safeParse(opened).data;
  if (!question) return fail('BAD_REQUEST_ERROR', 'Invalid request');
  if (!app) {
    fail('UNKNOWN_APP_ERROR', 'Unknown app');
    return endSession(address, session);
  }
  if (question.method === 'disconnect') {
    if (!app.url) return fail('UNKNOWN_ERROR', 'App is not connected');
    disconnectApp(address, app.url, id, from);
    return sendTo(session, { id, result: {} });
  }

  const arrival = { way: 'bridge', wallet, app, session, showError } as const;
  const request = remoteRequest({ ...arrival, question });
  const waiting = pendingRequestsOf(address).find((other) => other.from === from);
  // An app posts again when the bridge's receipt is lost, and whoever listens there can post a sealed request once more.
  const isCopy =
    (waiting?.id === id && waiting.params[0] === question.params[0]) ||
    (question.method === 'sendTransaction' && request.wasServed('bridge'));
  if (isCopy || request.wasServed('link')) return;
  // The link's screen will answer. It is filed all the same, in case the app ends first.
  const isOpen = request.openedBy() === 'link';
  if (!isOpen && !admitRequest(question, request.channel)) return;
  const readmit = (earlier: PendingConnectRequest) => {
    const { openedBy, channel } = remoteRequest({ ...arrival, question: earlier });
    // An app that uses its ids again would take the answer for its new request's, whose payment may still run.
    const silent = { ...channel, answer: () => {} };
    return !!openedBy() || admitRequest(earlier, earlier.id === id ? silent : channel);
  };
  // One that has expired gets its answer instead.
  if (!waiting || !readmit(waiting)) return fileRequest(address, { ...question, from });
  if (isOpen) return;
  fail('UNKNOWN_ERROR', 'Request already pending');
  request.markServed();
}

import { captureError, warn } from '@/core/log';
import { settings } from '@/core/settings';
import { sendRequest } from '@/ton/client/http';
import type { SessionCrypto } from '@/tonconnect/sessionBox';

export const bridgeUrl = `${settings.SERVICE_URL}/tonconnect`;

/** How long the bridge holds a message, in seconds. */
export const defaultTtl = 300;
const LONGEST_POST_MS = 10_000;

interface BridgeResponse {
  response: object;
  /** The session's keys; fresh ones for an answer to a link that got no session. */
  sessionCrypto: SessionCrypto;
  clientSessionId: string;
}

/** What the bridge carries. Nobody but the app can read it. */
export interface SealedResponse {
  from: string;
  to: string;
  message: string;
}

/** Raises for a client id that is no public key. */
export const sealResponse = ({ response, sessionCrypto, clientSessionId }: BridgeResponse): SealedResponse => ({
  from: sessionCrypto.sessionId,
  to: clientSessionId,
  message: sessionCrypto.encrypt(JSON.stringify(response), clientSessionId),
});

/** Raises unless the bridge has taken it in time. */
export async function postToBridge({ from, to, message: body }: SealedResponse): Promise<void> {
  const url = `${bridgeUrl}/message?client_id=${from}&to=${to}&ttl=${defaultTtl}`;
  await sendRequest(
    { url, method: 'POST', headers: { 'Content-Type': 'text/plain' }, body },
    { timeout: LONGEST_POST_MS },
  );
}

/** Posts an event to a web app, once. Never raises: tells whether the bridge took it in time. */
export async function sendTonConnectResponse(response: BridgeResponse): Promise<boolean> {
  try {
    await postToBridge(sealResponse(response));
    return true;
  } catch (error) {
    captureError(error, 'sendTonConnectResponse', { ttl: defaultTtl });
    warn('Failed to send TonConnect response');
    return false;
  }
}

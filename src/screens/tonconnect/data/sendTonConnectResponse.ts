import { captureError, warn } from '@/core/log';
import { settings } from '@/core/settings';
import { sendRequest } from '@/ton/client/http';
import type { SessionCrypto } from '@/tonconnect/sessionBox';

export const bridgeUrl = `${settings.SERVICE_URL}/tonconnect`;

/** How long the bridge holds a message, in seconds. */
const defaultTtl = 300;
const LONGEST_POST_MS = 10_000;

interface BridgeResponse {
  response: object;
  /** The session's keys; fresh ones for an answer to a link that got no session. */
  sessionCrypto: SessionCrypto;
  clientSessionId: string;
}

/** Posts an answer or an event to a web app, once. Never raises: tells whether the bridge took it in time. */
export async function sendTonConnectResponse({
  response,
  sessionCrypto,
  clientSessionId,
}: BridgeResponse): Promise<boolean> {
  try {
    const body = sessionCrypto.encrypt(JSON.stringify(response), clientSessionId);
    const url = `${bridgeUrl}/message?client_id=${sessionCrypto.sessionId}&to=${clientSessionId}&ttl=${defaultTtl}`;
    const headers = { 'Content-Type': 'text/plain' };
    await sendRequest({ url, method: 'POST', headers, body }, { timeout: LONGEST_POST_MS });
    return true;
  } catch (error) {
    captureError(error, 'sendTonConnectResponse', { ttl: defaultTtl });
    warn('Failed to send TonConnect response');
    return false;
  }
}

import { z } from 'zod';
import { isSafeDomain } from '@/core/links/domains';
import { parseUrl } from '@/core/links/urls';
import { base64Schema } from '@/core/service/schemas';
import { settings } from '@/core/settings';
import type { AuthenticateParams } from '@/navigation/params/tonconnect';
import type { AppData } from '@/sync/apps/catalogue';
import { getAppData } from '@/sync/apps/useAppData';
import { isConnectable } from '@/sync/tonconnect/isOwnSite';
import { sendRequest } from '@/ton/client/http';

/** What the signed cell has room for beside the wallet's address. */
const MOST_SESSION_BYTES = 93;

/** A sign-in link that has been checked. */
export interface SignInLink {
  /** Of the connect service that holds the session. */
  origin: string;
  /** As the link spells it. */
  session: string;
  sessionBytes: Uint8Array;
  /** That has the link. */
  page?: string;
}

/**
 * Null for a link that must not be followed. The signature doesn't name the host that gets it, so a stranger's host
 * could pass it on and be signed in as the user.
 */
export function readSignInLink({ session, endpoint, page }: AuthenticateParams): SignInLink | null {
  const origin = originOf(endpoint);
  const sessionBytes = base64Schema.safeParse(session).data;
  if (!origin || !sessionBytes?.length || sessionBytes.length > MOST_SESSION_BYTES) return null;
  return { origin, session, sessionBytes, page };
}

function originOf(endpoint: string | undefined): string | null {
  const own = settings.CONNECT_SERVICE_URL;
  if (!endpoint) return own;
  if (!/^[a-z\d-]+(\.[a-z\d-]+)*(:\d{1,5})?$/i.test(endpoint)) return null;
  const host = endpoint.toLowerCase();
  if (host === parseUrl(own)?.host) return own;
  return isSafeDomain(host) ? `https://${host}` : null;
}

export interface WaitingSession {
  type: 'initing';
  name: string;
  url: string;
  app: AppData;
}

export type SessionState = WaitingSession | { type: 'expired' | 'failed' | 'completed' };

const recordSchema = z.discriminatedUnion('state', [
  z.object({ state: z.literal('initing'), name: z.string(), url: z.string() }),
  z.object({ state: z.literal('ready') }),
]);

const anyState = z.looseObject({ state: z.string() });

/** Null for a session that is unknown or in any other state. Raises when its host can't be asked, or answers something else. */
export async function fetchSessionRecord({ origin, session }: SignInLink) {
  const request = { url: `${origin}/connect/${session}`, method: 'GET', headers: {} } as const;
  const { body } = await sendRequest(request, { timeout: 15_000 });
  return recordSchema.safeParse(anyState.parse(body)).data ?? null;
}

/** Only an app that the catalogue knows may sign in, and none in the name of our own services. */
export async function fetchSessionState(link: SignInLink): Promise<SessionState> {
  const record = await fetchSessionRecord(link);
  if (!record) return { type: 'expired' };
  if (record.state === 'ready') return { type: 'completed' };
  const app = isConnectable(record.url, link.page) ? await getAppData(record.url) : null;
  return app && isConnectable(app.url)
    ? { type: 'initing', name: record.name, url: record.url, app }
    : { type: 'failed' };
}

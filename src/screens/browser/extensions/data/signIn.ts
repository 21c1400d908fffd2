import type { WalletAccount } from '@/core/appState/appState';
import { backoff, type Retry } from '@/core/calls/backoff';
import { resolveInstallUrl } from '@/core/links/resolveInstallUrl';
import { warn } from '@/core/log';
import { settings } from '@/core/settings';
import type { WalletKeys } from '@/security/keys/walletKeys';
import { isConnectable } from '@/sync/tonconnect/isOwnSite';
import { connectAnswer, signConnectAnswer } from '../../../tonconnect/data/connectAnswer';
import { grantSession } from '../../data/sessions';
import { installExtension } from './installExtension';
import { fetchSessionRecord, type SessionState, type SignInLink, type WaitingSession } from './signInSession';

interface SignInRequest {
  link: SignInLink;
  session: WaitingSession;
  /** The wallet that the user saw, whichever is selected by now. */
  account: WalletAccount;
  keys: WalletKeys;
  isTestnet: boolean;
  wantsExtension: boolean;
  /** Ends the tries to answer. What has been accepted is seen to its end all the same. */
  signal: AbortSignal;
  retry?: Retry;
}

/** A state is what the screen shows from now on. */
type Outcome = { type: 'signed-in'; extensionUrl?: string } | Exclude<SessionState, WaitingSession>;

/** Answers a session, notes the connection, installs its extension if wanted, and ends when the service has granted it. */
export async function signIn(request: SignInRequest): Promise<Outcome> {
  const { link, session, wantsExtension, retry } = request;
  const answered = await answerSession(request);
  if (answered !== 'accepted') return { type: answered };

  const granted = grantSession({ key: link.session, name: session.name, url: session.url }, retry);
  const cell = wantsExtension && session.app.extension;
  const outcome: Outcome = cell ? await installOffered(cell, request) : { type: 'signed-in' };
  await granted;
  return outcome;
}

async function answerSession({ link, account, keys, isTestnet, signal, retry = backoff }: SignInRequest) {
  const signed = await signConnectAnswer({
    account,
    isTestnet,
    secretKey: keys.keyPair.secretKey,
    key: link.sessionBytes,
    endpoint: `${settings.SERVICE_URL}/connect/command`,
  });
  let tries = 0;
  const post = () => {
    tries++;
    return connectAnswer({ ...signed, key: link.session, reportOrigin: link.origin, kind: 'quillon-x' });
  };
  if (await retry('authenticate', post, { signal })) return 'accepted';

  // A refusal isn't repeated. But a try whose answer got lost may be what has used the session up.
  const read = () => fetchSessionRecord(link);
  const record = await read().catch(() => retry('authenticate', read, { signal }));
  if (!record) return 'expired';
  if (record.state === 'initing') return 'failed';
  return tries > 1 ? 'accepted' : 'completed';
}

async function installOffered(cell: string, { session, account, keys, isTestnet }: SignInRequest): Promise<Outcome> {
  const offered = readExtension(cell);
  if (!offered) return { type: 'completed' };
  const { url, customTitle, customImage } = offered;
  const title = customTitle ?? (session.app.title || session.name);
  const image = customImage?.url ?? session.app.image?.preview256;
  await installExtension({ url, title, image }, { account, isTestnet, openKeys: () => keys });
  return { type: 'signed-in', extensionUrl: url };
}

function readExtension(cell: string) {
  try {
    const offered = resolveInstallUrl(cell);
    return isConnectable(offered.url) ? offered : null;
  } catch {
    warn('Invalid endpoint');
    return null;
  }
}

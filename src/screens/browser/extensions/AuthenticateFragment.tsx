/*
 * Reads the session from the link, asks the service for its state until it answers, and shows that
 * state with the choice to approve or cancel. Only a state of "initing" can be approved. Approval
 * opens the wallet's keys and passes them to `signIn`, whose outcome either leaves the screen or
 * becomes the state shown next.
 */
import { useEffect, useState } from 'react';
import type { WalletAccount } from '@/core/appState/appState';
import { backoff } from '@/core/calls/backoff';
import { warn } from '@/core/log';
import { fragment, useParams } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { agree } from '@/security/lock/agreement';
import { DappAuthComponent } from '../../tonconnect/components/DappAuthComponent';
import { signIn } from './data/signIn';
import { fetchSessionState, readSignInLink, type SessionState } from './data/signInSession';
import { useConsent } from './data/useConsent';

/** Signs the wallet in to a web app of the older protocol, whose link names a session. */
export const AuthenticateFragment = fragment(AuthenticateScreen);

function AuthenticateScreen() {
  const params = useParams<'Authenticate'>();
  const { goBack } = useTypedNavigation();
  const { isTestnet, leaving, openKeys, leave, sayFailure } = useConsent();
  // Read once, so the effect below keeps the same object and asks once. A link that can't be read
  // is null: the screen starts as "failed" and sends nothing.
  const [link] = useState(() => readSignInLink(params));
  const [state, setState] = useState<SessionState | { type: 'loading' }>({ type: link ? 'loading' : 'failed' });
  const [wantsExtension, setWantsExtension] = useState(false);

  useEffect(() => {
    if (!link) return;
    const gone = new AbortController();
    // Only the screen's end makes it fail.
    backoff('authenticate', () => fetchSessionState(link), { signal: gone.signal }).then(setState, () => {});
    return () => gone.abort();
  }, [link]);

  const approve = async (account: WalletAccount) => {
    if (!link || state.type !== 'initing') return;
    // Made before the keys are opened, as `openKeys` takes it. Its end later stops the sign-in.
    const agreement = agree();
    const keys = await openKeys(account, agreement).catch(() => null);
    // The state stays "initing", so the user can approve again.
    if (!keys) return warn('Failed to load wallet keys');
    // A server that is back after hours must not sign in somebody who has long given up.
    const late = new AbortController();
    const stopWatching = agreement.onEnd(() => late.abort());
    // Whichever comes first ends the tries: the screen's end or the agreement's. `finally` below
    // takes the listener away after a failure, too.
    const signal = AbortSignal.any([leaving(), late.signal]);
    const request = { link, session: state, account, keys, isTestnet, wantsExtension, signal };
    const outcome = await signIn(request).finally(stopWatching);
    if (outcome.type === 'signed-in') leave(account, outcome.extensionUrl);
    else setState(outcome);
  };

  const { type } = state;
  // The other states carry a text key made from their name, such as "auth.expired" for "expired".
  const shown = type === 'loading' || type === 'initing' ? state : { type, reason: `auth.${type}` as const };
  return (
    <DappAuthComponent
      state={{ ...shown, connector: 'quillon-x' }}
      onApprove={(account) => approve(account).catch(sayFailure)}
      onCancel={goBack}
      addExtension={wantsExtension}
      setAddExtension={state.type === 'initing' && state.app.extension ? setWantsExtension : undefined}
      single
    />
  );
}

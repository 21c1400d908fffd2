/*
 * Acts on a link that has already been resolved. A table maps each link kind to an action;
 * dispatchLink looks up the entry by the link's type, runs it and turns what it throws into a
 * message for the user. Some entries are wrapped: openOnce deals with a repeated tap, and
 * unlessVoid, placed outside it, checks the link first.
 */
import { openOutside } from '@/core/links/openOutside';
import type { LinkKind, ResolvedUrl, TransferKind } from '@/core/links/resolvedUrl';
import { captureError, warn } from '@/core/log';
import { t } from '@/i18n/t';
import { isBehindLock, type LinkContext, refuseLink, showError } from '@/navigation/links/linkContext';
import { openWithInApp } from '@/navigation/links/openWithInApp';
import { whyVoid } from '@/navigation/links/whyVoid';
import { isConnectable } from '@/sync/tonconnect/isOwnSite';
import { isRefusal } from '@/ton/client/http';
import { resolveAndNavigateToNuvela, resolveNuvelaInvitationLink, resolveNuvelaInviteLink } from './actions/cardLinks';
import { resolveAndNavigateToChangellyOrder } from './actions/changellyOrder';
import { resolveAndNavigateToDeepLink } from './actions/deepLinks';
import { resolveAndNavigateToSolanaTransfer } from './actions/solanaPay';
import { tryResolveTonconnectRequest } from './actions/tonconnectRequest';
import { resolveAndNavigateToTransaction } from './actions/transaction';
import {
  resolveAndNavigateToDomainTransfer,
  resolveAndNavigateToJettonTransfer,
  resolveAndNavigateToTransfer,
} from './actions/transfers';
import { openOnce } from './openOnce';

/**
 * The result is unknown because an action may return a plain value or a promise. dispatchLink
 * awaits either and drops the value.
 */
type LinkAction<Kind extends LinkKind> = (link: ResolvedUrl<Kind>, context: LinkContext) => unknown;

/**
 * The mapped type asks for an entry for every LinkKind, so a new kind doesn't compile until it has
 * an action here. unlessVoid can be called above its own text because function declarations are
 * hoisted.
 */
const linkActions: { [Kind in LinkKind]: LinkAction<Kind> } = {
  transaction: unlessVoid(openOnce(resolveAndNavigateToTransfer)),
  'jetton-transaction': unlessVoid(openOnce(resolveAndNavigateToJettonTransfer)),
  'domain-transfer': unlessVoid(openOnce(resolveAndNavigateToDomainTransfer)),
  'domain-jetton-transfer': unlessVoid(openOnce(resolveAndNavigateToDomainTransfer)),
  'solana-transfer': openOnce(resolveAndNavigateToSolanaTransfer),
  'changelly-transaction': resolveAndNavigateToChangellyOrder,
  tx: resolveAndNavigateToTransaction,
  // A 'callback' origin only logs a warning and opens nothing. The check also narrows origin, so
  // that the remaining values fit the type of the auth request.
  tonconnect: ({ query }, { origin, navigation, page }) =>
    origin === 'callback'
      ? warn(`Unsupported TonConnectAuthType ${origin}`)
      : navigation.navigateConnectAuth({ type: origin, query, page }),
  'tonconnect-request': openOnce(tryResolveTonconnectRequest),
  'in-app-url': async ({ url }, context) => (await openWithInApp(url)) || refuseLink(context),
  'external-url': async ({ url }, context) => (await openOutside(url)) || refuseLink(context),
  'new-wallet': resolveAndNavigateToDeepLink,
  deposit: resolveAndNavigateToDeepLink,
  security: resolveAndNavigateToDeepLink,
  earnings: resolveAndNavigateToDeepLink,
  swap: resolveAndNavigateToDeepLink,
  send: resolveAndNavigateToDeepLink,
  // A null endpoint is passed on as undefined; ?? leaves an empty string as it is.
  connect: ({ session, endpoint }, { navigation, page }) =>
    navigation.navigate('Authenticate', { session, endpoint: endpoint ?? undefined, page }),
  install: ({ url, customTitle, customImage }, context) =>
    isConnectable(url)
      ? context.navigation.navigate('Install', { url, title: customTitle ?? undefined, image: customImage })
      : refuseLink(context),
  error: (_link, context) => refuseLink(context),

  'nuvela-transactions': resolveAndNavigateToNuvela,
  'nuvela-path': resolveAndNavigateToNuvela,
  'nuvela-invite': resolveNuvelaInviteLink,
  'nuvela-invitation': resolveNuvelaInvitationLink,
};

/** Does what a link asks for, or says why not. A page or a camera behind the unlock screen gets nothing done. */
export async function dispatchLink<Kind extends LinkKind>(
  link: ResolvedUrl<Kind>,
  context: LinkContext,
): Promise<void> {
  try {
    // Behind the lock the link is dropped without a message. The await is needed: without it, a
    // rejection from an async action would escape the catch below.
    if (!isBehindLock(context.navigation)) await linkActions[link.type](link, context);
  } catch (error) {
    // The real error is recorded under the link's kind, for example "link:swap", because the user
    // sees only one of two general messages.
    captureError(error, `link:${link.type}`);
    // A refusal is told as a refused link. Any other error, whatever its cause, is shown as a
    // connection problem.
    if (isRefusal(error)) refuseLink(context);
    else showError(context, t('common.checkInternetConnection'));
  }
}

/**
 * The check runs at each tap and before the wrapped action. A link with a reason against it
 * therefore shows that reason even while its form is open, and openOnce never counts it as under
 * way.
 */
function unlessVoid<Link extends ResolvedUrl<TransferKind>>(action: (link: Link, context: LinkContext) => unknown) {
  return (link: Link, context: LinkContext) => {
    const reason = whyVoid(link);
    return reason ? showError(context, reason) : action(link, context);
  };
}

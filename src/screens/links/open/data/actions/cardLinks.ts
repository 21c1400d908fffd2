/*
 * Decides where links to card pages lead. A link that names a wallet opens at once if that wallet
 * is in use, else switches to it first, and is refused if neither works. Invitations are stored
 * and then lead to the landing, except for one that has a screen of its own. Whether an account
 * gets the web app or the landing depends on its enrolment, which is looked up by address and
 * network.
 */
import { getLedgerSelected } from '@/core/appState/ledgerRecords';
import { DOGS_INVITATION } from '@/core/links/dogsRef';
import type { ResolvedUrl } from '@/core/links/resolvedUrl';
import { getIsTestnet } from '@/core/network';
import { currentOwner, type LinkContext, refuseLink } from '@/navigation/links/linkContext';
import type { NuvelaAppParams } from '@/navigation/params/card';
import type { TypedNavigation } from '@/navigation/typedNavigation';
import { type CardPageOptions, openCardPage } from '@/screens/card/data/openCardPage';
import { getNeedsEnrollment } from '@/screens/card/data/readiness';
import { currentAccounts, findNamedWallet, meansHardware, switchWallet } from '@/sync/accounts/namedWallet';
import { getDogsInvShown, storeInvitationId, storeInviteId } from '@/sync/card/invitations';
import { nuvelaUrl } from '@/sync/card/nuvelaUrl';

type Opener = Pick<LinkContext, 'navigation' | 'network' | 'owner' | 'isLedger'>;

/** Opens a card page for the account in use: the web app where that is enrolled, else the landing. */
function openAsCardLink(opener: Opener, target: NuvelaAppParams, options?: CardPageOptions): void {
  const { navigation, owner, isLedger } = opener;
  const { isTestnet } = opener.network;
  if (!owner) return;
  const isReady = !getNeedsEnrollment(owner.toString({ testOnly: isTestnet }), isTestnet);
  // `options` come last, so the `isReady: false` of an invitation wins over what was found for the
  // account.
  openCardPage({ navigation, isTestnet, isLedger }, target, { isReady, ...options });
}

/** Opens a card page for the wallet that the link names. */
export function resolveAndNavigateToNuvela(
  link: ResolvedUrl<'nuvela-transactions' | 'nuvela-path'>,
  context: LinkContext,
): void {
  const { navigation, network, owner, isLedger } = context;
  const { addresses, transactionId } = link.query;
  // A path keeps the whole query of the link. Transactions keep only `transactionId`, and without
  // one the query is empty.
  const target: NuvelaAppParams =
    link.type === 'nuvela-path'
      ? { type: 'path', path: link.path, query: link.query }
      : { type: 'transactions', query: transactionId ? { transactionId } : {} };

  const wallet = findNamedWallet(addresses, currentAccounts());
  // With a hardware wallet in use, the named addresses are compared with its own address, and
  // `isSelected` doesn't count. If they don't match, the link may still switch to an ordinary
  // wallet that it names. `switchWallet` acts as well as answers, so it must come after the check
  // for the wallet in use.
  if (isLedger ? meansHardware(addresses, owner) : wallet?.isSelected) openAsCardLink(context, target);
  else if (wallet && switchWallet(wallet.account, network)) {
    // `owner` was read before the switch, so enrolment is looked up for the wallet that was
    // switched to. The landing gets `target` along, so the page that the link asked for isn't
    // lost.
    navigation.navigateAndReplaceHome({
      navigateTo: getNeedsEnrollment(wallet.account.addressString, network.isTestnet)
        ? { type: 'nuvela-landing', endpoint: nuvelaUrl(network.isTestnet), onEnrollType: target }
        : { type: 'nuvela-app', params: target },
    });
  } else refuseLink(context);
}

/** An invitation is taken up by signing in with it, so even an enrolled wallet gets the landing. */
export function resolveNuvelaInviteLink({ inviteId }: ResolvedUrl<'nuvela-invite'>, context: LinkContext): void {
  storeInviteId(inviteId);
  openAsCardLink(context, { type: 'invite' }, { isReady: false, inviteId });
}

export function resolveNuvelaInvitationLink(
  { invitationId }: ResolvedUrl<'nuvela-invitation'>,
  context: LinkContext,
): void {
  storeInvitationId(invitationId);
  // The id is already stored by now, whichever page opens. The special screen is for those who
  // haven't been shown it; after that, the same link leads to the landing.
  if (invitationId === DOGS_INVITATION && !getDogsInvShown()) context.navigation.navigate('DogsInvite');
  else openAsCardLink(context, { type: 'invitation' }, { isReady: false, invitationId });
}

/** For a page that names the web app's route. */
export function openCardRoute(navigation: TypedNavigation, target: NuvelaAppParams): void {
  // There is no link context here, so the account and network are read at the time of the call.
  // The owner is asked for with the same `isLedger` that goes to the page, so the two can't
  // disagree.
  const isLedger = !!getLedgerSelected();
  const network = { isTestnet: getIsTestnet() };
  openAsCardLink({ navigation, network, owner: currentOwner(isLedger), isLedger }, target);
}

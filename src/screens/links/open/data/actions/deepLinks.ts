/*
 * Picks the wallet that a product link is meant for and then opens the screen for its type. The
 * wallet in use gets the screen at once; another wallet of the user is selected first, and home is
 * built anew with the type to open next. A link that fits neither is refused.
 */
import type { DeepLinkType } from '@/core/links/linkForms';
import type { ResolvedUrl } from '@/core/links/resolvedUrl';
import { t } from '@/i18n/t';
import { type LinkContext, refuseLink } from '@/navigation/links/linkContext';
import type { TypedNavigation } from '@/navigation/typedNavigation';
import { currentAccounts, findNamedWallet, meansHardware, switchWallet } from '@/sync/accounts/namedWallet';

/** Opens a screen of the product, for the wallet that the link names. */
export function resolveAndNavigateToDeepLink({ type, query }: ResolvedUrl<DeepLinkType>, context: LinkContext): void {
  const { navigation, network, owner, isLedger } = context;
  // Making a wallet concerns none of the existing ones, so addresses in such a link are ignored.
  const named = type === 'new-wallet' ? undefined : query.addresses;
  const wallet = findNamedWallet(named, currentAccounts());
  // Over a hardware wallet, a link that means a software wallet takes the second branch even if
  // that one is already selected, because the home has to change.
  if (isLedger ? meansHardware(named, owner) : wallet?.isSelected) openProduct(navigation, type, isLedger);
  else if (wallet && switchWallet(wallet.account, network)) {
    navigation.navigateAndReplaceHome({ navigateTo: { type: 'deep-link', deepLinkType: type } });
  } else refuseLink(context);
}

/** Opens the screen that a product link stands for. */
export function openProduct(navigation: TypedNavigation, type: DeepLinkType, isLedger?: boolean) {
  switch (type) {
    case 'new-wallet':
      return navigation.navigate('WalletCreate', { additionalWallet: true });
    case 'deposit':
      return navigation.navigateReceiveAssets({ title: t('wallet.actions.deposit') }, isLedger);
    case 'security':
      return navigation.navigate('Security');
    case 'earnings':
      return navigation.navigateStakingPools(isLedger);
    case 'swap':
      return navigation.navigateSwap();
    case 'send':
      // With every field null the form starts empty, and `push` puts it on top as a new screen.
      return navigation.navigateSimpleTransfer(
        { target: null, comment: null, amount: null, stateInit: null, asset: null, callback: null },
        { push: true, ledger: isLedger },
      );
  }
}

import type { DeepLinkType } from '@/core/links/linkForms';
import { t } from '@/i18n/t';
import type { TypedNavigation } from '@/navigation/typedNavigation';
import type { LinkContext } from '../linkContext';
import type { ResolvedUrl } from '../resolvedUrl';
import { currentAccounts, findNamedWallet, switchWallet } from './wallets';

/** Opens a screen of the product, for the wallet that the link names. */
export function resolveAndNavigateToDeepLink(
  { type, query }: ResolvedUrl<DeepLinkType>,
  { navigation, network }: LinkContext,
): void {
  const wallet = findNamedWallet(type === 'new-wallet' ? undefined : query.addresses, currentAccounts());
  if (wallet?.isSelected) openProduct(navigation, type);
  else if (wallet && switchWallet(wallet.account, network)) {
    navigation.navigateAndReplaceHome({ navigateTo: { type: 'deep-link', deepLinkType: type } });
  }
}

/** Opens the screen that a product link stands for. */
export function openProduct(navigation: TypedNavigation, type: DeepLinkType) {
  switch (type) {
    case 'new-wallet':
      return navigation.navigate('WalletCreate', { additionalWallet: true });
    case 'deposit':
      return navigation.navigateReceiveAssets({ title: t('wallet.actions.deposit') });
    case 'security':
      return navigation.navigate('Security');
    case 'earnings':
      return navigation.navigateStakingPools();
    case 'swap':
      return navigation.navigateSwap();
    case 'send':
      return navigation.navigateSimpleTransfer(
        { target: null, comment: null, amount: null, stateInit: null, asset: null, callback: null },
        { push: true },
      );
  }
}

import { t } from '@/i18n/t';
import type { HomeNavigateTo } from '@/navigation/params/home';
import type { TypedNavigation } from '@/navigation/typedNavigation';

/** Opens what another part of the app has handed to home. */
export function followNavigateTo(navigation: TypedNavigation, target: HomeNavigateTo, isTestnet: boolean) {
  switch (target.type) {
    case 'tx':
      return navigation.navigateTonTransaction(target.transaction);
    case 'tonconnect-request':
      return navigation.navigateTransfer(target.request);
    case 'nuvela-landing':
      return navigation.navigateNuvelaLanding(target, isTestnet);
    case 'nuvela-app':
      return navigation.navigateNuvela(target.params, isTestnet);
    case 'deep-link':
      return openProduct(navigation, target.deepLinkType);
  }
}

type DeepLinkType = Extract<HomeNavigateTo, { type: 'deep-link' }>['deepLinkType'];

/** Opens the screen that a product link stands for. Other kinds open nothing. */
function openProduct(navigation: TypedNavigation, type: DeepLinkType) {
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
      return navigation.navigateSimpleTransfer({
        target: null,
        comment: null,
        amount: null,
        stateInit: null,
        asset: null,
        callback: null,
      });
  }
}

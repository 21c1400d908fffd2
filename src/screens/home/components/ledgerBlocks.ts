import { AppMode } from '@/core/preferences/appMode';
import { IbanBanner } from '../../banners/components/cardBanners';
import { HomeOffers } from '../../banners/components/HomeOffers';
import { QuillonChangellyBanner } from '../../banners/components/walletBanners';
import { NuvelaHiddenProductComponent } from '../../card/accounts/components/NuvelaHiddenProductComponent';
import { NuvelaProductComponent } from '../../card/accounts/components/NuvelaProductComponent';
import { PendingTransactions } from '../../history/pending/components/PendingTransactions';
import { JettonsHiddenComponent } from '../../products/components/JettonsHiddenComponent';
import { JettonsProductComponent } from '../../products/components/JettonsProductComponent';
import { SavingsProduct } from '../../products/components/SavingsProduct';
import { StakingProductComponent } from '../../staking/overview/components/StakingProductComponent';
import { StakingWithdrawReady } from '../../staking/overview/components/StakingWithdrawReady';
import { OrdersList } from '../../swap/exchange/components/OrdersList';
import type { Block, OwnerProps } from './BlockList';
import { UnreadNote } from './UnreadNote';

/** Everything below the buttons of a hardware wallet's home, from top to bottom. */
export const ledgerBlocks: readonly Block<OwnerProps & { isLedger: boolean }>[] = [
  { id: 'unread', component: UnreadNote },
  { id: 'orders', mode: AppMode.Wallet, component: OrdersList },
  { id: 'pending', component: PendingTransactions },
  { id: 'withdraw-ready', mode: AppMode.Wallet, component: StakingWithdrawReady },
  { id: 'iban', mode: AppMode.Cards, component: IbanBanner },
  { id: 'exchange', component: QuillonChangellyBanner },
  { id: 'offers', component: HomeOffers },
  { id: 'savings', mode: AppMode.Wallet, component: SavingsProduct },
  { id: 'staking', mode: AppMode.Wallet, component: StakingProductComponent },
  { id: 'jettons', mode: AppMode.Wallet, component: JettonsProductComponent },
  { id: 'jettons-hidden', mode: AppMode.Wallet, component: JettonsHiddenComponent },
  { id: 'nuvela', mode: AppMode.Cards, component: NuvelaProductComponent },
  { id: 'nuvela-hidden', mode: AppMode.Cards, component: NuvelaHiddenProductComponent },
];

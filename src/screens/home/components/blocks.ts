/*
 * Lays out the lower part of home as data instead of markup: a readonly array pairs a unique id
 * with a component and, for some entries, the app mode the entry belongs to. The components are
 * only referenced here, not called, so the code that renders the array supplies their props in the
 * shape of BlockProps. Position matters: the wallet's products run from savings through staking to
 * jettons, and each "-hidden" entry directly follows its visible namesake. Entries without a mode,
 * such as the pending transactions and the dapp requests, are tied to neither Wallet nor Cards.
 */
import { AppMode } from '@/core/preferences/appMode';
import { AiChatBanner, DogsBanner, IbanBanner, NuvelaChangellyBanner } from '../../banners/components/cardBanners';
import { HomeOffers } from '../../banners/components/HomeOffers';
import {
  AddressFormatUpdate,
  QuillonChangellyBanner,
  SolanaBanner,
  W5Banner,
} from '../../banners/components/walletBanners';
import { NuvelaHiddenProductComponent } from '../../card/accounts/components/NuvelaHiddenProductComponent';
import { NuvelaProductComponent } from '../../card/accounts/components/NuvelaProductComponent';
import { PaymentOtpBanner } from '../../card/payments/components/PaymentOtpBanner';
import { PendingTransactions } from '../../history/pending/components/PendingTransactions';
import { PendingSolanaTransactions } from '../../history/solana/components/PendingSolanaTransactions';
import { JettonsHiddenComponent } from '../../products/components/JettonsHiddenComponent';
import { JettonsProductComponent } from '../../products/components/JettonsProductComponent';
import { SavingsProduct } from '../../products/components/SavingsProduct';
import { WalletRequests } from '../../requests/components/WalletRequests';
import { StakingProductComponent } from '../../staking/overview/components/StakingProductComponent';
import { StakingWithdrawReady } from '../../staking/overview/components/StakingWithdrawReady';
import { OrdersList } from '../../swap/exchange/components/OrdersList';
import { DappsRequests } from '../../tonconnect/components/DappsRequests';
import type { Block, OwnerProps } from './BlockList';
import { UnreadNote } from './UnreadNote';

/** What a block may know of the selected account. */
export interface BlockProps extends OwnerProps {
  /**
   * Required, so the code that renders the blocks must have this string ready for the whole list,
   * even for a block that makes no use of it. The array is typed as Block<BlockProps>, so a
   * further input that blocks should share has to be declared in this interface before a component
   * there can count on it.
   */
  solanaAddress: string;
}

/** Everything below home's buttons, from top to bottom. */
export const blocks: readonly Block<BlockProps>[] = [
  { id: 'unread', component: UnreadNote },
  { id: 'dogs', mode: AppMode.Wallet, component: DogsBanner },
  { id: 'orders', mode: AppMode.Wallet, component: OrdersList },
  { id: 'pending', component: PendingTransactions },
  { id: 'pending-solana', component: PendingSolanaTransactions },
  { id: 'withdraw-ready', mode: AppMode.Wallet, component: StakingWithdrawReady },
  { id: 'held-payment', component: PaymentOtpBanner },
  { id: 'wallet-requests', mode: AppMode.Wallet, component: WalletRequests },
  { id: 'address-format', mode: AppMode.Wallet, component: AddressFormatUpdate },
  { id: 'w5', mode: AppMode.Wallet, component: W5Banner },
  { id: 'solana', mode: AppMode.Wallet, component: SolanaBanner },
  { id: 'exchange', mode: AppMode.Wallet, component: QuillonChangellyBanner },
  { id: 'iban', mode: AppMode.Cards, component: IbanBanner },
  { id: 'dapps-requests', component: DappsRequests },
  { id: 'offers', component: HomeOffers },
  { id: 'savings', mode: AppMode.Wallet, component: SavingsProduct },
  { id: 'staking', mode: AppMode.Wallet, component: StakingProductComponent },
  { id: 'jettons', mode: AppMode.Wallet, component: JettonsProductComponent },
  { id: 'jettons-hidden', mode: AppMode.Wallet, component: JettonsHiddenComponent },
  { id: 'deposit', mode: AppMode.Cards, component: NuvelaChangellyBanner },
  { id: 'chat', mode: AppMode.Cards, component: AiChatBanner },
  { id: 'nuvela', mode: AppMode.Cards, component: NuvelaProductComponent },
  { id: 'nuvela-hidden', mode: AppMode.Cards, component: NuvelaHiddenProductComponent },
];

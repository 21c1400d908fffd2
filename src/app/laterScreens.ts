/*
 * Maps route and tab names to functions that return their screen components. The static imports
 * tie all these screens to this one module, which loadLaterScreens fetches with a dynamic import;
 * laterScreen's wrapper then calls the entry under its name whenever it renders. laterScreen.tsx
 * otherwise imports a type from here, which leaves nothing at run time. A plain value import from
 * code that runs at start would pull every one of these screens into the first load. Several names
 * share a component, so it is the name that identifies a screen.
 */
import type { ComponentType } from 'react';
import type { RouteName } from '@/navigation/routes';
import { BrowserFragment } from '@/screens/browser/BrowserFragment';
import { AppFragment } from '@/screens/browser/extensions/AppFragment';
import { ReviewFragment } from '@/screens/browser/extensions/ReviewFragment';
import { SelectNuvelaMainAccountFragment } from '@/screens/card/accounts/SelectNuvelaMainAccountFragment';
import { DogsInviteFragment } from '@/screens/card/enrolment/DogsInviteFragment';
import { NuvelaLandingFragment } from '@/screens/card/enrolment/NuvelaLandingFragment';
import { ExchangesFragment } from '@/screens/card/pages/ExchangesFragment';
import { NuvelaAppFragment } from '@/screens/card/pages/NuvelaAppFragment';
import { NuvelaSettings, NuvelaTransactionsFragment } from '@/screens/card/pages/NuvelaTabsFragment';
import { NuvelaAIChatFragment } from '@/screens/chat/NuvelaAIChatFragment';
import { NuvelaAIChatTab } from '@/screens/chat/NuvelaAIChatTab';
import { TransactionsFragment } from '@/screens/history/list/TransactionsFragment';
import { JettonTransactionPreviewFragment } from '@/screens/history/preview/JettonTransactionPreviewFragment';
import { PendingTxPreviewFragment } from '@/screens/history/preview/PendingTxPreviewFragment';
import { TransactionPreviewFragment } from '@/screens/history/preview/TransactionPreviewFragment';
import { PendingSolanaTransactionPreviewFragment } from '@/screens/history/solana/PendingSolanaTransactionPreviewFragment';
import { SolanaTransactionPreviewFragment } from '@/screens/history/solana/SolanaTransactionPreviewFragment';
import { AccountSelectorFragment } from '@/screens/home/AccountSelectorFragment';
import { JettonWalletFragment } from '@/screens/home/JettonWalletFragment';
import { SolanaTokenWalletFragment } from '@/screens/home/solana/SolanaTokenWalletFragment';
import { SolanaWalletFragment } from '@/screens/home/solana/SolanaWalletFragment';
import { TonWalletFragment } from '@/screens/home/TonWalletFragment';
import { HardwareWalletFragment } from '@/screens/ledger/connect/HardwareWalletFragment';
import { LedgerDeviceSelectionFragment } from '@/screens/ledger/connect/LedgerDeviceSelectionFragment';
import { LedgerOnboardingFragment } from '@/screens/ledger/connect/LedgerOnboardingFragment';
import { LedgerSelectAccountFragment } from '@/screens/ledger/connect/LedgerSelectAccountFragment';
import { ReceiveAssetsFragment } from '@/screens/links/receive/ReceiveAssetsFragment';
import { ReceiveFragment } from '@/screens/links/receive/ReceiveFragment';
import { ScannerFragment } from '@/screens/links/scan/ScannerFragment';
import { LegalFragment } from '@/screens/onboarding/LegalFragment';
import { WalletBackupFragment } from '@/screens/onboarding/WalletBackupFragment';
import { WalletCreateFragment } from '@/screens/onboarding/WalletCreateFragment';
import { WalletImportFragment } from '@/screens/onboarding/WalletImportFragment';
import { WalletImportSelectorFragment } from '@/screens/onboarding/WalletImportSelectorFragment';
import { AssetsFragment } from '@/screens/products/AssetsFragment';
import { ProductsFragment } from '@/screens/products/lists/ProductsFragment';
import { ProductsListFragment } from '@/screens/products/lists/ProductsListFragment';
import { ContactFragment } from '@/screens/settings/contacts/ContactFragment';
import { ContactNewFragment } from '@/screens/settings/contacts/ContactNewFragment';
import { ContactsFragment } from '@/screens/settings/contacts/ContactsFragment';
import { DevDAppWebViewFragment } from '@/screens/settings/developer/DevDAppWebViewFragment';
import { DevErrorLogsFragment } from '@/screens/settings/developer/DevErrorLogsFragment';
import { DeveloperToolsFragment } from '@/screens/settings/developer/DeveloperToolsFragment';
import { DevStorageFragment } from '@/screens/settings/developer/DevStorageFragment';
import { SettingsFragment } from '@/screens/settings/menu/SettingsFragment';
import { PrivacyFragment } from '@/screens/settings/PrivacyFragment';
import { BounceableFormatAboutFragment } from '@/screens/settings/preferences/BounceableFormatAboutFragment';
import { CurrencyFragment } from '@/screens/settings/preferences/CurrencyFragment';
import { LanguageFragment } from '@/screens/settings/preferences/LanguageFragment';
import { NewAddressFormatFragment } from '@/screens/settings/preferences/NewAddressFormatFragment';
import { SearchEngineFragment } from '@/screens/settings/preferences/SearchEngineFragment';
import { SpamFilterFragment } from '@/screens/settings/preferences/SpamFilterFragment';
import { ThemeFragment } from '@/screens/settings/preferences/ThemeFragment';
import { DeleteAccountFragment } from '@/screens/settings/removal/DeleteAccountFragment';
import { LogoutFragment } from '@/screens/settings/removal/LogoutFragment';
import { TermsFragment } from '@/screens/settings/TermsFragment';
import { AvatarPickerFragment } from '@/screens/settings/wallet/AvatarPickerFragment';
import { SecurityFragment } from '@/screens/settings/wallet/SecurityFragment';
import { W5UpdateFragment } from '@/screens/settings/wallet/W5UpdateFragment';
import { WalletSettingsFragment } from '@/screens/settings/wallet/WalletSettingsFragment';
import { LiquidStakingFragment } from '@/screens/staking/liquid/LiquidStakingFragment';
import { LiquidStakingTransferFragment } from '@/screens/staking/liquid/LiquidStakingTransferFragment';
import { LiquidWithdrawActionFragment } from '@/screens/staking/liquid/LiquidWithdrawActionFragment';
import { StakingAnalyticsFragment } from '@/screens/staking/nominator/StakingAnalyticsFragment';
import { StakingCalculatorFragment } from '@/screens/staking/nominator/StakingCalculatorFragment';
import { StakingFragment } from '@/screens/staking/nominator/StakingFragment';
import { StakingOperationsFragment } from '@/screens/staking/nominator/StakingOperationsFragment';
import { StakingPoolSelectorFragment } from '@/screens/staking/nominator/StakingPoolSelectorFragment';
import { StakingTransferFragment } from '@/screens/staking/nominator/StakingTransferFragment';
import { StakingPoolsFragment } from '@/screens/staking/overview/StakingPoolsFragment';
import { LiquidUSDeStakingCalculatorFragment } from '@/screens/staking/usde/LiquidUSDeStakingCalculatorFragment';
import { LiquidUSDeStakingFragment } from '@/screens/staking/usde/LiquidUSDeStakingFragment';
import { LiquidUSDeStakingTransferFragment } from '@/screens/staking/usde/LiquidUSDeStakingTransferFragment';
import { LiquidUSDeStakingUnstakeFragment } from '@/screens/staking/usde/LiquidUSDeStakingUnstakeFragment';
import { ChangellyCalculationFragment } from '@/screens/swap/exchange/ChangellyCalculationFragment';
import { ChangellyListFragment } from '@/screens/swap/exchange/ChangellyListFragment';
import { ChangellyOrderFragment } from '@/screens/swap/exchange/ChangellyOrderFragment';
import { SwapFragment } from '@/screens/swap/exchange/SwapFragment';
import { ChangellyFragment } from '@/screens/swap/partners/ChangellyFragment';
import { DedustFragment } from '@/screens/swap/partners/DedustFragment';
import { NeocryptoFragment } from '@/screens/swap/partners/NeocryptoFragment';
import { SelectExchangeFragment } from '@/screens/swap/partners/SelectExchangeFragment';
import { AddressBookFragment } from '@/screens/transfer/compose/AddressBookFragment';
import { MigrationFragment } from '@/screens/transfer/migration/MigrationFragment';
import { ConnectAppFragment } from '@/screens/webview/ConnectAppFragment';
import { DAppWebViewFragment } from '@/screens/webview/DAppWebViewFragment';
import { BiometricsSetupFragment } from '@/security/BiometricsSetupFragment';
import { PasscodeChangeFragment } from '@/security/PasscodeChangeFragment';
import { PGPExportFragment } from '@/security/pgp/PGPExportFragment';
import { PGPImportFragment } from '@/security/pgp/PGPImportFragment';

/** What the tabs of home show. Some tabs have one screen for each of its modes. */
type TabScreen =
  | 'TransactionsFragment'
  | 'NuvelaTransactionsFragment'
  | 'BrowserFragment'
  | 'NuvelaAIChatTab'
  | 'SettingsFragment'
  | 'NuvelaSettings';

/**
 * The screens of all stacks and tabs that no start needs. In a browser they come as one file, once the first screen is
 * drawn. A screen that answers its opener even when it is closed doesn't belong here: it could be closed before it came.
 */
export const laterScreens = {
  // LaterName is made of these keys. `satisfies` checks each one against the known routes and tabs
  // but keeps the exact set, so laterScreen refuses a name that isn't listed, while a route left
  // out here is no type error. LegalCreate and LegalImport share a component, yet laterScreen
  // caches by name and gives each its own wrapper.
  LegalCreate: () => LegalFragment,
  LegalImport: () => LegalFragment,
  WalletImport: () => WalletImportFragment,
  WalletImportSelector: () => WalletImportSelectorFragment,
  WalletCreate: () => WalletCreateFragment,
  // One component serves three routes that are framed differently: presentations gives
  // WalletBackupInit an ordinary screen, with a header on iOS, and makes the other two modal
  // sheets.
  WalletBackupInit: () => WalletBackupFragment,
  WalletBackup: () => WalletBackupFragment,
  WalletBackupLogout: () => WalletBackupFragment,
  AddressBook: () => AddressBookFragment,
  // AssetsFragment stands under three names: this one, ContactAssets and ReceiveAssetsJettons
  // further down. A change to it shows in all three, and each of them is a modal sheet.
  Assets: () => AssetsFragment,
  ContactAssets: () => AssetsFragment,
  SelectNuvelaMainAccount: () => SelectNuvelaMainAccountFragment,
  Products: () => ProductsFragment,
  // The list has a twin for hardware wallets, while Products above has none. Products is also the
  // one that comes up as a transparent modal; both lists are ordinary sheets.
  ProductsList: () => ProductsListFragment,
  LedgerProductsList: () => ProductsListFragment,
  // Three kinds of account share this component under separate names. ReceiveAssets below has two
  // names only, with none for Solana.
  Receive: () => ReceiveFragment,
  LedgerReceive: () => ReceiveFragment,
  SolanaReceive: () => ReceiveFragment,
  ReceiveAssets: () => ReceiveAssetsFragment,
  LedgerReceiveAssets: () => ReceiveAssetsFragment,
  // Its presentation turns the closing gesture off, so the screen itself has to offer a way out.
  Scanner: () => ScannerFragment,
  ReceiveAssetsJettons: () => AssetsFragment,
  PGPExport: () => PGPExportFragment,
  PGPImport: () => PGPImportFragment,
  PasscodeChange: () => PasscodeChangeFragment,
  BiometricsSetup: () => BiometricsSetupFragment,
  Migration: () => MigrationFragment,
  // The previews of TON transactions come in three kinds, each with a second name for hardware
  // wallets. Those names follow no strict pattern: JettonTransaction pairs with
  // LedgerJettonTransactionPreview, so a name can't be made by putting a prefix before the other.
  Transaction: () => TransactionPreviewFragment,
  JettonTransaction: () => JettonTransactionPreviewFragment,
  PendingTransaction: () => PendingTxPreviewFragment,
  LedgerTransaction: () => TransactionPreviewFragment,
  LedgerJettonTransactionPreview: () => JettonTransactionPreviewFragment,
  LedgerPendingTransaction: () => PendingTxPreviewFragment,
  // Solana's previews have components of their own, unlike the hardware wallet names above, which
  // reuse the TON ones.
  SolanaTransaction: () => SolanaTransactionPreviewFragment,
  SolanaPendingTransaction: () => PendingSolanaTransactionPreviewFragment,
  AccountSelector: () => AccountSelectorFragment,
  // The steps of connecting a device are framed differently: onboarding is a full screen without a
  // header, Ledger is a sheet that a swipe may close, and the two selection screens are sheets
  // with the gesture locked.
  LedgerOnboarding: () => LedgerOnboardingFragment,
  Ledger: () => HardwareWalletFragment,
  LedgerDeviceSelection: () => LedgerDeviceSelectionFragment,
  LedgerSelectAccount: () => LedgerSelectAccountFragment,
  // Shares webAppScreen with ConnectApp: no header, no back button and no gesture, so leaving it
  // is up to what the screen draws or does.
  App: () => AppFragment,
  Review: () => ReviewFragment,
  Security: () => SecurityFragment,
  // The settings of a wallet have a second name for hardware wallets; Security and AvatarPicker
  // beside them have one name each.
  WalletSettings: () => WalletSettingsFragment,
  LedgerWalletSettings: () => WalletSettingsFragment,
  AvatarPicker: () => AvatarPickerFragment,
  W5Update: () => W5UpdateFragment,
  Contacts: () => ContactsFragment,
  Contact: () => ContactFragment,
  ContactNew: () => ContactNewFragment,
  SpamFilter: () => SpamFilterFragment,
  Currency: () => CurrencyFragment,
  Theme: () => ThemeFragment,
  NewAddressFormat: () => NewAddressFormatFragment,
  BounceableFormatAbout: () => BounceableFormatAboutFragment,
  SearchEngine: () => SearchEngineFragment,
  Language: () => LanguageFragment,
  Logout: () => LogoutFragment,
  DeleteAccount: () => DeleteAccountFragment,
  // Unlike the settings above, which are sheets, the developer screens fill the whole screen down
  // to its lower edge, with no space kept below them.
  DeveloperTools: () => DeveloperToolsFragment,
  DeveloperToolsStorage: () => DevStorageFragment,
  DeveloperToolsErrorLogs: () => DevErrorLogsFragment,
  DevDAppWebView: () => DevDAppWebViewFragment,
  // Four names, one component: the name decides the frame. In presentations this one runs to the
  // lower edge, DAppWebViewModal is a sheet, DAppWebViewLocked is like this one but without the
  // gesture, and DAppWebViewFull is a full-screen modal. A caller picks the behaviour by picking
  // the route.
  DAppWebView: () => DAppWebViewFragment,
  DAppWebViewModal: () => DAppWebViewFragment,
  DAppWebViewLocked: () => DAppWebViewFragment,
  DAppWebViewFull: () => DAppWebViewFragment,
  ConnectApp: () => ConnectAppFragment,
  // Both names of the app, and both of its landing page below, run to the lower edge without a
  // header or bottom spacing, so the content has to keep clear of the safe area itself.
  Nuvela: () => NuvelaAppFragment,
  LedgerNuvela: () => NuvelaAppFragment,
  NuvelaLanding: () => NuvelaLandingFragment,
  LedgerNuvelaLanding: () => NuvelaLandingFragment,
  // A tab's content, not a root route, which is why presentations has no entry for it.
  // LedgerAppComponent asks for it, and for NuvelaSettings below, when the account isn't in wallet
  // mode.
  NuvelaTransactionsFragment: () => NuvelaTransactionsFragment,
  NuvelaSettings: () => NuvelaSettings,
  Exchanges: () => ExchangesFragment,
  DogsInvite: () => DogsInviteFragment,
  Swap: () => SwapFragment,
  ChangellyList: () => ChangellyListFragment,
  ChangellyCalculation: () => ChangellyCalculationFragment,
  ChangellyOrder: () => ChangellyOrderFragment,
  // The one screen of this group whose sheet can't be swiped away; Swap, the order steps and the
  // other partners are ordinary sheets.
  Buy: () => NeocryptoFragment,
  Dedust: () => DedustFragment,
  Changelly: () => ChangellyFragment,
  SelectExchange: () => SelectExchangeFragment,
  // Privacy and Terms are full screens without a header, unlike most of the settings, which are
  // sheets.
  Privacy: () => PrivacyFragment,
  Terms: () => TermsFragment,
  // The names of wallets and staking overviews belong to the stack in the first tab, not to the
  // root stack. They have no entry in presentations and are framed by that stack's own options,
  // with the tab bar still in view.
  JettonWallet: () => JettonWalletFragment,
  Staking: () => StakingFragment,
  LedgerStaking: () => StakingFragment,
  // For the selector the mark of a hardware wallet comes last in the name, not first as in
  // LedgerStaking. The names are literal keys, so renaming one means changing the route types and
  // presentations along with it.
  StakingPoolSelector: () => StakingPoolSelectorFragment,
  StakingPoolSelectorLedger: () => StakingPoolSelectorFragment,
  StakingOperations: () => StakingOperationsFragment,
  StakingAnalytics: () => StakingAnalyticsFragment,
  StakingPools: () => StakingPoolsFragment,
  LedgerStakingPools: () => StakingPoolsFragment,
  LiquidStaking: () => LiquidStakingFragment,
  LedgerLiquidStaking: () => LiquidStakingFragment,
  // Has no second name for hardware wallets, and neither has LiquidUSDeStakingUnstake. Both are
  // transparent modals, while the transfer and calculator screens are sheets.
  LiquidWithdrawAction: () => LiquidWithdrawActionFragment,
  LiquidUSDeStaking: () => LiquidUSDeStakingFragment,
  LedgerLiquidUSDeStaking: () => LiquidUSDeStakingFragment,
  LiquidUSDeStakingUnstake: () => LiquidUSDeStakingUnstakeFragment,
  // From here on staking routes come in pairs, transfer and calculator, for each of the three
  // kinds of staking. Both names of a pair give the same component, so it must cope with either
  // kind of account.
  StakingTransfer: () => StakingTransferFragment,
  LedgerStakingTransfer: () => StakingTransferFragment,
  StakingCalculator: () => StakingCalculatorFragment,
  LedgerStakingCalculator: () => StakingCalculatorFragment,
  LiquidStakingTransfer: () => LiquidStakingTransferFragment,
  LedgerLiquidStakingTransfer: () => LiquidStakingTransferFragment,
  LiquidUSDeStakingTransfer: () => LiquidUSDeStakingTransferFragment,
  LedgerLiquidUSDeStakingTransfer: () => LiquidUSDeStakingTransferFragment,
  LiquidUSDeStakingCalculator: () => LiquidUSDeStakingCalculatorFragment,
  LedgerLiquidUSDeStakingCalculator: () => LiquidUSDeStakingCalculatorFragment,
  // The Solana wallets appear in the software wallet's stack alone; the stack for hardware wallets
  // lists no Solana names.
  SolanaWallet: () => SolanaWalletFragment,
  SolanaTokenWallet: () => SolanaTokenWalletFragment,
  TonWallet: () => TonWalletFragment,
  // These two are listed in LedgerNavigationStack and reuse the components of JettonWallet and
  // TonWallet.
  LedgerJettonWallet: () => JettonWalletFragment,
  LedgerTonWallet: () => TonWalletFragment,
  // For the tabs the key is the component's own name, because the route there is called otherwise:
  // LedgerAppComponent shows this one under the route LedgerTransactions.
  TransactionsFragment: () => TransactionsFragment,
  BrowserFragment: () => BrowserFragment,
  // The chat has two components: this one is a root route that opens as a sheet, and
  // NuvelaAIChatTab is the content of a tab.
  NuvelaAIChat: () => NuvelaAIChatFragment,
  NuvelaAIChatTab: () => NuvelaAIChatTab,
  // The counterpart of NuvelaSettings: LedgerAppComponent picks this one when the account is in
  // wallet mode.
  SettingsFragment: () => SettingsFragment,
  // biome-ignore lint/suspicious/noExplicitAny: a screen may name the properties that the navigator hands it.
} satisfies { [Name in RouteName | TabScreen]?: () => ComponentType<any> };

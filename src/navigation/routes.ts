/*
 * Ties each route name to the parameters its screen takes, one interface per navigator, and
 * records under which routes the nested ones sit. The interfaces merge into `Routes`; from that
 * come `RouteName` and the arguments that `ParamsOf` demands for a name, while the names outside
 * the root stack become the keys that `nestedIn` must fill. A new nested route therefore needs an
 * entry there before the code type-checks. The imports are types only, so what remains at run time
 * is `nestedIn` and the two paths its entries share.
 */
import type { AlertParams, ProductsListParams } from '@/ui/screenActions';
import type { ExchangesParams, NuvelaAppParams, NuvelaLandingParams } from './params/card';
import type { NuvelaAIChatParams } from './params/chat';
import type { JettonTransactionParams, PendingTxPreviewParams, TransactionParams } from './params/history';
import type { HomeParams } from './params/home';
import type { LedgerConnectParams } from './params/ledger';
import type { ReceiveAssetsParams, ReceiveParams, ScannerParams, SolanaReceiveParams } from './params/links';
import type { LegalParams, WalletBackupParams, WalletCreateParams, WalletImportParams } from './params/onboarding';
import type { AssetsParams, JettonWalletParams, TonWalletParams } from './params/products';
import type { MandatoryAuthSetupParams, PasscodeSetupParams } from './params/security';
import type {
  AddressBookParams,
  AvatarPickerParams,
  ContactNewParams,
  ContactParams,
  ContactsParams,
} from './params/settings';
import type {
  PendingSolanaTransactionParams,
  SolanaTokenWalletParams,
  SolanaTransactionParams,
  SolanaTransferParams,
  SolanaWalletParams,
} from './params/solana';
import type {
  LiquidStakingTransferParams,
  LiquidUSDeStakingTransferParams,
  PoolParams,
  StakingCalculatorParams,
  StakingPoolParams,
  StakingPoolSelectorParams,
  StakingTransferParams,
} from './params/staking';
import type { BuyParams, ChangellyCalculationParams, ChangellyListParams, ChangellyOrderParams } from './params/swap';
import type {
  AppParams,
  AuthenticateParams,
  InstallParams,
  ReviewParams,
  TonConnectAuthParams,
  TonConnectSignParams,
} from './params/tonconnect';
import type {
  LedgerSignTransferParams,
  SimpleTransferParams,
  SolanaSimpleTransferParams,
  TransferParams,
} from './params/transfer';
import type { DAppWebViewParams, SignParams } from './params/webview';

/** Every route of the root stack with its parameters. */
export interface RootRoutes {
  /**
   * The value type decides how `ParamsOf` lets a route be called. `undefined` alone, or in a union
   * as in `LegalCreate`, makes the argument optional; a plain type as in `PendingTransaction`
   * makes it compulsory. Adding `| undefined` to an entry lets callers pass nothing, and its
   * screen then has to cope with absent parameters.
   */
  Welcome: undefined;
  LegalCreate: LegalParams | undefined;
  LegalImport: LegalParams | undefined;
  WalletImport: WalletImportParams | undefined;
  WalletCreate: WalletCreateParams | undefined;
  WalletBackupInit: WalletBackupParams | undefined;
  WalletUpgrade: undefined;
  BackupIntro: undefined;
  PendingTransaction: PendingTxPreviewParams;
  Sign: SignParams;
  Migration: undefined;
  WalletImportSelector: undefined;
  LedgerOnboarding: undefined;
  DeveloperTools: undefined;
  DeveloperToolsStorage: undefined;
  DeveloperToolsErrorLogs: undefined;
  DevDAppWebView: undefined;
  PGPExport: undefined;
  PGPImport: undefined;
  PasscodeSetupInit: PasscodeSetupParams | undefined;
  KeyStoreMigration: undefined;
  Home: HomeParams | undefined;
  /**
   * Both forms name their chain in `blockchain`, which is optional, so the type doesn't settle the
   * chain of a value that leaves it out. The amounts differ too: a bigint in the TON form, text or
   * a bigint in the Solana one.
   */
  SimpleTransfer: SimpleTransferParams | SolanaSimpleTransferParams | undefined;
  /**
   * These parameters hold bigints and callbacks, so they can't make a trip through JSON:
   * `JSON.stringify` throws on a bigint and drops a function.
   */
  Transfer: TransferParams;
  Receive: ReceiveParams | undefined;
  ReceiveAssets: ReceiveAssetsParams | undefined;
  LedgerReceiveAssets: ReceiveAssetsParams | undefined;
  Swap: undefined;
  ReceiveAssetsJettons: AssetsParams | undefined;
  ChangellyList: ChangellyListParams;
  ChangellyCalculation: ChangellyCalculationParams;
  ChangellyOrder: ChangellyOrderParams;
  Buy: BuyParams | undefined;
  Assets: AssetsParams | undefined;
  ContactAssets: AssetsParams | undefined;
  Products: undefined;
  ProductsList: ProductsListParams;
  Dedust: undefined;
  Changelly: undefined;
  SelectExchange: undefined;
  Transaction: TransactionParams;
  JettonTransaction: JettonTransactionParams;
  TonConnectAuthenticate: TonConnectAuthParams;
  TonConnectSign: TonConnectSignParams;
  Install: InstallParams;
  Authenticate: AuthenticateParams;
  App: AppParams;
  ConnectApp: AppParams;
  Review: ReviewParams;
  DeleteAccount: undefined;
  Logout: undefined;
  WalletBackupLogout: WalletBackupParams | undefined;
  StakingTransfer: StakingTransferParams;
  LiquidStakingTransfer: LiquidStakingTransferParams;
  StakingCalculator: StakingCalculatorParams;
  StakingPoolSelector: StakingPoolSelectorParams;
  StakingPoolSelectorLedger: StakingPoolSelectorParams;
  StakingOperations: PoolParams;
  StakingAnalytics: PoolParams;
  LiquidWithdrawAction: undefined;
  LiquidUSDeStakingTransfer: LiquidUSDeStakingTransferParams;
  LiquidUSDeStakingCalculator: undefined;
  LiquidUSDeStakingUnstake: undefined;
  Ledger: LedgerConnectParams | undefined;
  LedgerDeviceSelection: LedgerConnectParams | undefined;
  LedgerSelectAccount: LedgerConnectParams | undefined;
  LedgerApp: undefined;
  LedgerSimpleTransfer: SimpleTransferParams | undefined;
  LedgerReceive: ReceiveParams | undefined;
  /**
   * Takes a `LedgerOrder`, which is a single message, and not the `Order` of `Transfer` with its
   * list of them. An order built for one route doesn't fit the other.
   */
  LedgerSignTransfer: LedgerSignTransferParams;
  LedgerTransaction: TransactionParams;
  LedgerJettonTransactionPreview: JettonTransactionParams;
  LedgerPendingTransaction: PendingTxPreviewParams;
  LedgerStakingTransfer: StakingTransferParams;
  LedgerLiquidStakingTransfer: LiquidStakingTransferParams;
  LedgerStakingCalculator: StakingCalculatorParams;
  LedgerProductsList: ProductsListParams;
  LedgerSignData: undefined;
  LedgerWalletSettings: undefined;
  LedgerLiquidUSDeStakingTransfer: LiquidUSDeStakingTransferParams;
  LedgerLiquidUSDeStakingCalculator: undefined;
  LedgerNuvelaLanding: NuvelaLandingParams;
  LedgerNuvela: NuvelaAppParams;
  WalletBackup: WalletBackupParams | undefined;
  Security: undefined;
  Contacts: ContactsParams | undefined;
  Contact: ContactParams;
  ContactNew: ContactNewParams | undefined;
  SpamFilter: undefined;
  Currency: undefined;
  Theme: undefined;
  PasscodeSetup: PasscodeSetupParams | undefined;
  PasscodeChange: undefined;
  BiometricsSetup: undefined;
  WalletSettings: undefined;
  AvatarPicker: AvatarPickerParams;
  NewAddressFormat: undefined;
  W5Update: undefined;
  BounceableFormatAbout: undefined;
  SearchEngine: undefined;
  Language: undefined;
  MandatoryAuthSetup: MandatoryAuthSetupParams;
  NuvelaLanding: NuvelaLandingParams;
  Nuvela: NuvelaAppParams;
  Exchanges: ExchangesParams;
  SelectNuvelaMainAccount: undefined;
  NuvelaAIChat: NuvelaAIChatParams | undefined;
  DogsInvite: undefined;
  Privacy: undefined;
  Terms: undefined;
  Scanner: ScannerParams;
  Alert: AlertParams;
  ScreenCapture: undefined;
  AccountSelector: undefined;
  AppStartAuth: undefined;
  AppAuth: undefined;
  /**
   * These four take the same parameters, so a caller can switch between them by changing the route
   * name alone.
   */
  DAppWebView: DAppWebViewParams;
  DAppWebViewModal: DAppWebViewParams;
  DAppWebViewLocked: DAppWebViewParams;
  DAppWebViewFull: DAppWebViewParams;
  AddressBook: AddressBookParams;
  SolanaTransfer: SolanaTransferParams;
  SolanaReceive: SolanaReceiveParams;
  SolanaTransaction: SolanaTransactionParams;
  SolanaPendingTransaction: PendingSolanaTransactionParams;
}

export interface HomeTabs {
  'Wallet-Stack': undefined;
  Transactions: undefined;
  Browser: undefined;
  /**
   * The tab takes no `initMessage`; a first message has to go through `NuvelaAIChat` in the root
   * stack.
   */
  AIChatTab: Pick<NuvelaAIChatParams, 'userId'> | undefined;
  More: undefined;
}

/** The stack inside home's first tab. */
export interface WalletRoutes {
  Wallet: undefined;
  Staking: StakingPoolParams;
  StakingPools: undefined;
  LiquidStaking: undefined;
  LiquidUSDeStaking: undefined;
  JettonWallet: JettonWalletParams;
  SolanaWallet: SolanaWalletParams;
  SolanaTokenWallet: SolanaTokenWalletParams;
  TonWallet: TonWalletParams;
}

export interface LedgerTabs {
  LedgerHome: undefined;
  LedgerTransactions: undefined;
  LedgerSettings: undefined;
}

/** The stack inside the first tab of the hardware-wallet shell. Its first route is named like that tab. */
export interface LedgerRoutes {
  /**
   * Declared in `LedgerTabs` too. `Routes` extends both interfaces, which compiles only while the
   * two entries have identical types, so parameters added to one have to be added to the other.
   */
  LedgerHome: undefined;
  LedgerStaking: StakingPoolParams;
  LedgerStakingPools: undefined;
  LedgerLiquidStaking: undefined;
  LedgerLiquidUSDeStaking: undefined;
  LedgerJettonWallet: JettonWalletParams;
  LedgerTonWallet: TonWalletParams;
}

export interface Routes extends RootRoutes, HomeTabs, WalletRoutes, LedgerTabs, LedgerRoutes {}
export type RouteName = keyof Routes;
/**
 * A name that stood in both the root stack and a nested navigator would count as a root route
 * here, and `nestedIn` would take no path for it. Nested names therefore have to differ from the
 * root's: `Transactions` is a tab, `Transaction` a root screen.
 */
type NestedRouteName = Exclude<RouteName, keyof RootRoutes>;

/** The parameters of a route as rest arguments: left out where all of them may be absent. */
export type ParamsOf<Name extends RouteName> = undefined extends Routes[Name]
  ? [params?: Routes[Name]]
  : [params: Routes[Name]];

/**
 * A path lists the ancestors without the target: `JettonWallet` is reached through `Home`, then
 * `Wallet-Stack`, then its own name. These strings aren't checked against `RouteName`, so renaming
 * a route means changing them by hand. Nine entries share this array, and a change to it moves
 * them all.
 */
const walletStack = ['Home', 'Wallet-Stack'];
/**
 * The second name is the tab. The entry for `LedgerHome` uses this path as well, so it leads to
 * the inner route of that name: `LedgerApp`, `LedgerHome`, `LedgerHome`. The other two tabs have a
 * path that stops at `LedgerApp`.
 */
const ledgerStack = ['LedgerApp', 'LedgerHome'];

/** The routes above each nested one, from the root stack inward. Only navigators around a screen find a route by its name. */
export const nestedIn: Readonly<Record<NestedRouteName, readonly string[]>> = {
  'Wallet-Stack': ['Home'],
  Transactions: ['Home'],
  Browser: ['Home'],
  AIChatTab: ['Home'],
  More: ['Home'],
  Wallet: walletStack,
  Staking: walletStack,
  StakingPools: walletStack,
  LiquidStaking: walletStack,
  LiquidUSDeStaking: walletStack,
  JettonWallet: walletStack,
  SolanaWallet: walletStack,
  SolanaTokenWallet: walletStack,
  TonWallet: walletStack,
  LedgerTransactions: ['LedgerApp'],
  LedgerSettings: ['LedgerApp'],
  LedgerHome: ledgerStack,
  LedgerStaking: ledgerStack,
  LedgerStakingPools: ledgerStack,
  LedgerLiquidStaking: ledgerStack,
  LedgerLiquidUSDeStaking: ledgerStack,
  LedgerJettonWallet: ledgerStack,
  LedgerTonWallet: ledgerStack,
};

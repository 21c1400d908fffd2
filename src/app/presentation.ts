/*
 * Decides how each root route is presented. A few functions turn the device's surroundings (theme,
 * lower inset, platform) into native stack options, and the table at the end assigns one of them
 * to every route. Nothing is computed until a function is called with the surroundings, so a new
 * theme or inset takes effect by calling it again.
 */
import type { NativeStackNavigationOptions } from '@react-navigation/native-stack';
import type { RootRoutes } from '@/navigation/routes';
import type { Theme } from '@/ui/theme/palettes';

interface ScreenContext {
  theme: Theme;
  /** Height of the safe area's lower edge. */
  bottomInset: number;
  isIos: boolean;
  /**
   * Matters to transparent modals alone, and is meant to be true together with isIos.
   */
  isLatestIos: boolean;
}

/** How a screen comes up, and the frame that it stands in. */
export type Presentation = (surroundings: ScreenContext) => NativeStackNavigationOptions;

export const fullScreen: Presentation = () => ({ headerShown: false });

interface GenericOptions {
  /**
   * Has an effect on iOS only, since genericScreen shows no header elsewhere.
   */
  hideHeader?: boolean;
  /** Kept free below the content, in place of the platform's own measure. */
  bottomSpacing?: number;
  /**
   * Passed on as it is. When left out, the key is absent from the result and the navigator's
   * default holds.
   */
  gestureEnabled?: boolean;
}

/**
 * Takes its options first and the surroundings later, so one call makes a reusable Presentation.
 * hideHeader and bottomSpacing are taken out before the spread, as the navigator doesn't know
 * them. `??` lets a spacing of 0 count as given: with an inset of 34 on iOS, no spacing gives 50
 * and a spacing of 0 gives 0. Android gets no padding unless one is given.
 */
export const genericScreen =
  ({ hideHeader, bottomSpacing, ...options }: GenericOptions = {}): Presentation =>
  ({ bottomInset, isIos }) => ({
    headerShown: isIos && !hideHeader,
    contentStyle: { paddingBottom: bottomSpacing ?? (isIos ? bottomInset + 16 : undefined) },
    ...options,
  });

/**
 * The spacing and the round corners apply on iOS only; elsewhere just the background is set and
 * the spacing is dropped.
 */
const sheet = ({ theme, isIos }: ScreenContext, spacing: number) =>
  isIos
    ? {
        borderTopStartRadius: 20,
        borderTopEndRadius: 20,
        paddingBottom: spacing,
        backgroundColor: theme.elevation,
      }
    : { backgroundColor: theme.backgroundPrimary };

/**
 * `||` makes an inset of 0 count as 24, so a device without a lower safe area still gets 40 below
 * the content; an inset of 34 gives 50.
 */
const modalScreen: Presentation = (surroundings) => ({
  presentation: 'modal',
  headerShown: false,
  contentStyle: sheet(surroundings, (surroundings.bottomInset || 24) + 16),
});

/**
 * Turns the closing gesture off. The inset has no fallback here, so 0 gives 16, where modalScreen
 * would give 40.
 */
const lockedModalScreen: Presentation = (surroundings) => ({
  presentation: 'modal',
  headerShown: false,
  gestureEnabled: false,
  contentStyle: sheet(surroundings, surroundings.bottomInset + 16),
});

/**
 * The spread has to come first, so that this presentation replaces 'modal'. The locked gesture and
 * the sheet's frame are kept.
 */
const fullScreenModal: Presentation = (surroundings) => ({
  ...lockedModalScreen(surroundings),
  presentation: 'fullScreenModal',
});

/**
 * The background is clear on iOS, so what the screen draws seems to float over the one below.
 * Android gets a solid background, and the latest iOS a different kind of modal.
 */
const transparentModalScreen: Presentation = ({ theme, isIos, isLatestIos }) => ({
  presentation: isLatestIos ? 'containedTransparentModal' : 'modal',
  headerShown: false,
  contentStyle: { backgroundColor: isIos ? 'transparent' : theme.backgroundPrimary },
});

/**
 * Without a header, a back button or the gesture, the navigator offers no way back on screen.
 */
const webAppScreen: Presentation = () => ({ headerShown: false, headerBackVisible: false, gestureEnabled: false });

/**
 * These four are made once, when the module loads, and shared by the routes; they hold options but
 * no surroundings.
 */
const withHeader = genericScreen();
const withoutHeader = genericScreen({ hideHeader: true });
const toTheEdge = genericScreen({ hideHeader: true, bottomSpacing: 0 });
/**
 * Differs from toTheEdge in the gesture alone.
 */
const toTheEdgeLocked = genericScreen({ hideHeader: true, bottomSpacing: 0, gestureEnabled: false });

/** The root stack's routes. */
export const presentations: Readonly<Record<keyof RootRoutes, Presentation>> = {
  Welcome: fullScreen,
  LegalCreate: withoutHeader,
  LegalImport: withoutHeader,
  WalletImport: withoutHeader,
  WalletCreate: withoutHeader,
  WalletBackupInit: withHeader,
  WalletUpgrade: withHeader,
  BackupIntro: withHeader,
  PendingTransaction: modalScreen,
  Sign: modalScreen,
  Migration: modalScreen,
  WalletImportSelector: transparentModalScreen,
  LedgerOnboarding: withoutHeader,
  DeveloperTools: toTheEdge,
  DeveloperToolsStorage: toTheEdge,
  DeveloperToolsErrorLogs: toTheEdge,
  DevDAppWebView: toTheEdge,
  PGPExport: toTheEdge,
  PGPImport: toTheEdge,
  PasscodeSetupInit: modalScreen,
  KeyStoreMigration: modalScreen,
  Home: fullScreen,
  SimpleTransfer: modalScreen,
  Transfer: modalScreen,
  Receive: modalScreen,
  ReceiveAssets: modalScreen,
  LedgerReceiveAssets: modalScreen,
  Swap: modalScreen,
  ReceiveAssetsJettons: modalScreen,
  ChangellyList: modalScreen,
  ChangellyCalculation: modalScreen,
  ChangellyOrder: modalScreen,
  Buy: lockedModalScreen,
  Assets: modalScreen,
  ContactAssets: modalScreen,
  Products: transparentModalScreen,
  ProductsList: modalScreen,
  Dedust: modalScreen,
  Changelly: modalScreen,
  SelectExchange: modalScreen,
  Transaction: modalScreen,
  JettonTransaction: modalScreen,
  TonConnectAuthenticate: modalScreen,
  TonConnectSign: modalScreen,
  Install: modalScreen,
  Authenticate: modalScreen,
  App: webAppScreen,
  ConnectApp: webAppScreen,
  Review: modalScreen,
  DeleteAccount: modalScreen,
  Logout: modalScreen,
  WalletBackupLogout: modalScreen,
  StakingTransfer: modalScreen,
  LiquidStakingTransfer: modalScreen,
  StakingCalculator: modalScreen,
  StakingPoolSelector: transparentModalScreen,
  StakingPoolSelectorLedger: transparentModalScreen,
  StakingOperations: modalScreen,
  StakingAnalytics: modalScreen,
  LiquidWithdrawAction: transparentModalScreen,
  LiquidUSDeStakingTransfer: modalScreen,
  LiquidUSDeStakingCalculator: modalScreen,
  LiquidUSDeStakingUnstake: transparentModalScreen,
  Ledger: modalScreen,
  LedgerDeviceSelection: lockedModalScreen,
  LedgerSelectAccount: lockedModalScreen,
  LedgerApp: fullScreen,
  LedgerSimpleTransfer: modalScreen,
  LedgerReceive: modalScreen,
  LedgerSignTransfer: lockedModalScreen,
  LedgerTransaction: modalScreen,
  LedgerJettonTransactionPreview: modalScreen,
  LedgerPendingTransaction: modalScreen,
  LedgerStakingTransfer: modalScreen,
  LedgerLiquidStakingTransfer: modalScreen,
  LedgerStakingCalculator: modalScreen,
  LedgerProductsList: modalScreen,
  LedgerSignData: modalScreen,
  LedgerWalletSettings: modalScreen,
  LedgerLiquidUSDeStakingTransfer: modalScreen,
  LedgerLiquidUSDeStakingCalculator: modalScreen,
  LedgerNuvelaLanding: toTheEdge,
  LedgerNuvela: toTheEdge,
  WalletBackup: modalScreen,
  Security: modalScreen,
  Contacts: modalScreen,
  Contact: modalScreen,
  ContactNew: modalScreen,
  SpamFilter: modalScreen,
  Currency: modalScreen,
  Theme: modalScreen,
  PasscodeSetup: modalScreen,
  PasscodeChange: modalScreen,
  BiometricsSetup: modalScreen,
  WalletSettings: modalScreen,
  AvatarPicker: modalScreen,
  NewAddressFormat: modalScreen,
  W5Update: modalScreen,
  BounceableFormatAbout: modalScreen,
  SearchEngine: modalScreen,
  Language: modalScreen,
  MandatoryAuthSetup: lockedModalScreen,
  NuvelaLanding: toTheEdge,
  Nuvela: toTheEdge,
  Exchanges: modalScreen,
  SelectNuvelaMainAccount: modalScreen,
  NuvelaAIChat: modalScreen,
  DogsInvite: fullScreen,
  Privacy: withoutHeader,
  Terms: withoutHeader,
  Scanner: lockedModalScreen,
  Alert: transparentModalScreen,
  ScreenCapture: transparentModalScreen,
  AccountSelector: transparentModalScreen,
  AppStartAuth: fullScreen,
  AppAuth: fullScreenModal,
  DAppWebView: toTheEdge,
  DAppWebViewModal: modalScreen,
  DAppWebViewLocked: toTheEdgeLocked,
  DAppWebViewFull: fullScreenModal,
  AddressBook: modalScreen,
  SolanaTransfer: modalScreen,
  SolanaReceive: modalScreen,
  SolanaTransaction: modalScreen,
  SolanaPendingTransaction: modalScreen,
};

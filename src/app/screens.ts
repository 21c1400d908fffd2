/*
 * Ties the route names of the root stack to the components that draw them. The table's type takes
 * its keys from `RootRoutes` less the names in `LaterName`, so the compiler reports a route that
 * has no entry here, and also an entry whose name belongs to the later screens. `screenOf` looks a
 * name up in such a table, calls the function it finds, and turns to `laterScreen` when there is
 * none.
 */
import type { RootRoutes } from '@/navigation/routes';
import { AuthenticateFragment } from '@/screens/browser/extensions/AuthenticateFragment';
import { InstallFragment } from '@/screens/browser/extensions/InstallFragment';
import { LedgerSignDataFragment } from '@/screens/ledger/sign/LedgerSignDataFragment';
import { LedgerSignTransferFragment } from '@/screens/ledger/sign/LedgerSignTransferFragment';
import { BackupIntroFragment } from '@/screens/onboarding/BackupIntroFragment';
import { WalletUpgradeFragment } from '@/screens/onboarding/WalletUpgradeFragment';
import { WelcomeFragment } from '@/screens/onboarding/WelcomeFragment';
import { AlertFragment } from '@/screens/settings/AlertFragment';
import { TonConnectAuthenticateFragment } from '@/screens/tonconnect/TonConnectAuthenticateFragment';
import { TonConnectSignFragment } from '@/screens/tonconnect/TonConnectSignFragment';
import { SimpleTransferFragment } from '@/screens/transfer/compose/SimpleTransferFragment';
import { TransferFragment } from '@/screens/transfer/confirm/TransferFragment';
import { SolanaTransferFragment } from '@/screens/transfer/solana/SolanaTransferFragment';
import { SignFragment } from '@/screens/webview/SignFragment';
import { AppAuthFragment } from '@/security/AppAuthFragment';
import { KeyStoreMigrationFragment } from '@/security/KeyStoreMigrationFragment';
import { MandatoryAuthSetupFragment } from '@/security/MandatoryAuthSetupFragment';
import { PasscodeSetupFragment } from '@/security/PasscodeSetupFragment';
import { ScreenCaptureFragment } from '@/security/ScreenCaptureFragment';
import { HomeFragment } from './home/HomeFragment';
import { LedgerAppFragment } from './ledger/LedgerAppFragment';
import type { ScreenTable } from './screenTable';

/**
 * A component is named only within its arrow function. Put into the table directly, it would be
 * read while this object is built, and where modules load at their first use its module would then
 * run at once.
 */
export const rootScreens: ScreenTable<keyof RootRoutes> = {
  Welcome: () => WelcomeFragment,
  BackupIntro: () => BackupIntroFragment,
  Home: () => HomeFragment,
  LedgerApp: () => LedgerAppFragment,
  SimpleTransfer: () => SimpleTransferFragment,
  // The same component serves two names here, as it does below for `AppStartAuth` and `AppAuth`
  // and for the two passcode routes, so a change to it shows under both.
  LedgerSimpleTransfer: () => SimpleTransferFragment,
  WalletUpgrade: () => WalletUpgradeFragment,
  AppStartAuth: () => AppAuthFragment,
  AppAuth: () => AppAuthFragment,
  PasscodeSetupInit: () => PasscodeSetupFragment,
  PasscodeSetup: () => PasscodeSetupFragment,
  KeyStoreMigration: () => KeyStoreMigrationFragment,
  MandatoryAuthSetup: () => MandatoryAuthSetupFragment,
  ScreenCapture: () => ScreenCaptureFragment,
  Alert: () => AlertFragment,
  Transfer: () => TransferFragment,
  SolanaTransfer: () => SolanaTransferFragment,
  TonConnectAuthenticate: () => TonConnectAuthenticateFragment,
  TonConnectSign: () => TonConnectSignFragment,
  Sign: () => SignFragment,
  LedgerSignTransfer: () => LedgerSignTransferFragment,
  LedgerSignData: () => LedgerSignDataFragment,
  Authenticate: () => AuthenticateFragment,
  Install: () => InstallFragment,
};

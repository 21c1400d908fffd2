import type { RootRoutes } from '@/navigation/routes';
import { AppFragment } from '@/screens/browser/extensions/AppFragment';
import { AuthenticateFragment } from '@/screens/browser/extensions/AuthenticateFragment';
import { InstallFragment } from '@/screens/browser/extensions/InstallFragment';
import { ReviewFragment } from '@/screens/browser/extensions/ReviewFragment';
import { JettonTransactionPreviewFragment } from '@/screens/history/preview/JettonTransactionPreviewFragment';
import { PendingTxPreviewFragment } from '@/screens/history/preview/PendingTxPreviewFragment';
import { TransactionPreviewFragment } from '@/screens/history/preview/TransactionPreviewFragment';
import { AccountSelectorFragment } from '@/screens/home/AccountSelectorFragment';
import { HardwareWalletFragment } from '@/screens/ledger/connect/HardwareWalletFragment';
import { LedgerDeviceSelectionFragment } from '@/screens/ledger/connect/LedgerDeviceSelectionFragment';
import { LedgerOnboardingFragment } from '@/screens/ledger/connect/LedgerOnboardingFragment';
import { LedgerSelectAccountFragment } from '@/screens/ledger/connect/LedgerSelectAccountFragment';
import { LedgerSignDataFragment } from '@/screens/ledger/sign/LedgerSignDataFragment';
import { LedgerSignTransferFragment } from '@/screens/ledger/sign/LedgerSignTransferFragment';
import { ReceiveAssetsFragment } from '@/screens/links/receive/ReceiveAssetsFragment';
import { ReceiveFragment } from '@/screens/links/receive/ReceiveFragment';
import { ScannerFragment } from '@/screens/links/scan/ScannerFragment';
import { BackupIntroFragment } from '@/screens/onboarding/BackupIntroFragment';
import { LegalFragment } from '@/screens/onboarding/LegalFragment';
import { WalletBackupFragment } from '@/screens/onboarding/WalletBackupFragment';
import { WalletCreateFragment } from '@/screens/onboarding/WalletCreateFragment';
import { WalletImportFragment } from '@/screens/onboarding/WalletImportFragment';
import { WalletImportSelectorFragment } from '@/screens/onboarding/WalletImportSelectorFragment';
import { WalletUpgradeFragment } from '@/screens/onboarding/WalletUpgradeFragment';
import { WelcomeFragment } from '@/screens/onboarding/WelcomeFragment';
import { AssetsFragment } from '@/screens/products/AssetsFragment';
import { AlertFragment } from '@/screens/settings/AlertFragment';
import { ContactFragment } from '@/screens/settings/contacts/ContactFragment';
import { ContactNewFragment } from '@/screens/settings/contacts/ContactNewFragment';
import { ContactsFragment } from '@/screens/settings/contacts/ContactsFragment';
import { DevDAppWebViewFragment } from '@/screens/settings/developer/DevDAppWebViewFragment';
import { DevErrorLogsFragment } from '@/screens/settings/developer/DevErrorLogsFragment';
import { DeveloperToolsFragment } from '@/screens/settings/developer/DeveloperToolsFragment';
import { DevStorageFragment } from '@/screens/settings/developer/DevStorageFragment';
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
import { SolanaTransferFragment } from '@/screens/solana/transfer/SolanaTransferFragment';
import { PendingSolanaTransactionPreviewFragment } from '@/screens/solana/wallet/PendingSolanaTransactionPreviewFragment';
import { SolanaTransactionPreviewFragment } from '@/screens/solana/wallet/SolanaTransactionPreviewFragment';
import { ConnectAppFragment } from '@/screens/tonconnect/ConnectAppFragment';
import { TonConnectAuthenticateFragment } from '@/screens/tonconnect/TonConnectAuthenticateFragment';
import { TonConnectSignFragment } from '@/screens/tonconnect/TonConnectSignFragment';
import { AddressBookFragment } from '@/screens/transfer/compose/AddressBookFragment';
import { SimpleTransferFragment } from '@/screens/transfer/compose/SimpleTransferFragment';
import { TransferFragment } from '@/screens/transfer/confirm/TransferFragment';
import { MigrationFragment } from '@/screens/transfer/migration/MigrationFragment';
import { DAppWebViewFragment } from '@/screens/webview/DAppWebViewFragment';
import { SignFragment } from '@/screens/webview/SignFragment';
import { AppAuthFragment } from '@/security/AppAuthFragment';
import { BiometricsSetupFragment } from '@/security/BiometricsSetupFragment';
import { KeyStoreMigrationFragment } from '@/security/KeyStoreMigrationFragment';
import { MandatoryAuthSetupFragment } from '@/security/MandatoryAuthSetupFragment';
import { PasscodeChangeFragment } from '@/security/PasscodeChangeFragment';
import { PasscodeSetupFragment } from '@/security/PasscodeSetupFragment';
import { PGPExportFragment } from '@/security/pgp/PGPExportFragment';
import { PGPImportFragment } from '@/security/pgp/PGPImportFragment';
import { ScreenCaptureFragment } from '@/security/ScreenCaptureFragment';
import { HomeFragment } from './home/HomeFragment';
import { LedgerAppFragment } from './ledger/LedgerAppFragment';
import type { ScreenTable } from './screenTable';

export const rootScreens: ScreenTable<keyof RootRoutes> = {
  Welcome: () => WelcomeFragment,
  LegalCreate: () => LegalFragment,
  LegalImport: () => LegalFragment,
  WalletImport: () => WalletImportFragment,
  WalletImportSelector: () => WalletImportSelectorFragment,
  WalletCreate: () => WalletCreateFragment,
  BackupIntro: () => BackupIntroFragment,
  WalletBackupInit: () => WalletBackupFragment,
  WalletBackup: () => WalletBackupFragment,
  WalletBackupLogout: () => WalletBackupFragment,
  Home: () => HomeFragment,
  LedgerApp: () => LedgerAppFragment,
  SimpleTransfer: () => SimpleTransferFragment,
  LedgerSimpleTransfer: () => SimpleTransferFragment,
  AddressBook: () => AddressBookFragment,
  Assets: () => AssetsFragment,
  ContactAssets: () => AssetsFragment,
  Receive: () => ReceiveFragment,
  LedgerReceive: () => ReceiveFragment,
  SolanaReceive: () => ReceiveFragment,
  ReceiveAssets: () => ReceiveAssetsFragment,
  LedgerReceiveAssets: () => ReceiveAssetsFragment,
  Scanner: () => ScannerFragment,
  ReceiveAssetsJettons: () => AssetsFragment,
  WalletUpgrade: () => WalletUpgradeFragment,
  AppStartAuth: () => AppAuthFragment,
  AppAuth: () => AppAuthFragment,
  PGPExport: () => PGPExportFragment,
  PGPImport: () => PGPImportFragment,
  PasscodeSetupInit: () => PasscodeSetupFragment,
  PasscodeSetup: () => PasscodeSetupFragment,
  PasscodeChange: () => PasscodeChangeFragment,
  BiometricsSetup: () => BiometricsSetupFragment,
  KeyStoreMigration: () => KeyStoreMigrationFragment,
  MandatoryAuthSetup: () => MandatoryAuthSetupFragment,
  ScreenCapture: () => ScreenCaptureFragment,
  Alert: () => AlertFragment,
  Transfer: () => TransferFragment,
  SolanaTransfer: () => SolanaTransferFragment,
  TonConnectAuthenticate: () => TonConnectAuthenticateFragment,
  TonConnectSign: () => TonConnectSignFragment,
  Sign: () => SignFragment,
  Migration: () => MigrationFragment,
  Transaction: () => TransactionPreviewFragment,
  JettonTransaction: () => JettonTransactionPreviewFragment,
  PendingTransaction: () => PendingTxPreviewFragment,
  LedgerTransaction: () => TransactionPreviewFragment,
  LedgerJettonTransactionPreview: () => JettonTransactionPreviewFragment,
  LedgerPendingTransaction: () => PendingTxPreviewFragment,
  SolanaTransaction: () => SolanaTransactionPreviewFragment,
  SolanaPendingTransaction: () => PendingSolanaTransactionPreviewFragment,
  AccountSelector: () => AccountSelectorFragment,
  LedgerOnboarding: () => LedgerOnboardingFragment,
  Ledger: () => HardwareWalletFragment,
  LedgerDeviceSelection: () => LedgerDeviceSelectionFragment,
  LedgerSelectAccount: () => LedgerSelectAccountFragment,
  LedgerSignTransfer: () => LedgerSignTransferFragment,
  LedgerSignData: () => LedgerSignDataFragment,
  Authenticate: () => AuthenticateFragment,
  Install: () => InstallFragment,
  App: () => AppFragment,
  Review: () => ReviewFragment,
  Security: () => SecurityFragment,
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
  DeveloperTools: () => DeveloperToolsFragment,
  DeveloperToolsStorage: () => DevStorageFragment,
  DeveloperToolsErrorLogs: () => DevErrorLogsFragment,
  DevDAppWebView: () => DevDAppWebViewFragment,
  DAppWebView: () => DAppWebViewFragment,
  DAppWebViewModal: () => DAppWebViewFragment,
  DAppWebViewLocked: () => DAppWebViewFragment,
  DAppWebViewFull: () => DAppWebViewFragment,
  ConnectApp: () => ConnectAppFragment,
  Privacy: () => PrivacyFragment,
  Terms: () => TermsFragment,
};

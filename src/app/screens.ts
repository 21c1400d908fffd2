import type { RootRoutes } from '@/navigation/routes';
import { WalletUpgradeFragment } from '@/screens/onboarding/WalletUpgradeFragment';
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
import type { ScreenTable } from './screenTable';

export const rootScreens: ScreenTable<keyof RootRoutes> = {
  Home: () => HomeFragment,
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
};

import { canUpgradeAppState, getCurrentAddressNullable } from '@/core/appState/appState';
import { isAddressSecured } from '@/core/appState/backupMarks';
import { getLedgerSelected } from '@/core/appState/ledgerRecords';
import { getLockAppWithAuthState } from '@/core/preferences/appLock';
import { storageKindKey } from '@/core/secrets/applicationKeyNames';
import { getPasscodeState, PasscodeState } from '@/core/secrets/securityState';
import { storage } from '@/core/stores/storage';

/** Holds true in the default store once the user has put off the first passcode. */
export const wasPasscodeSetupShownKey = 'passcode-setup-shown';
/** Holds true in the default store once the application key has left the old key store, or can't. */
export const keyStoreMigratedKey = 'key-store-migrated';

export type StartRoute =
  | 'Welcome'
  | 'WalletUpgrade'
  | 'AppStartAuth'
  | 'BackupIntro'
  | 'KeyStoreMigration'
  | 'PasscodeSetupInit'
  | 'LedgerApp'
  | 'Home';

/** Where the app begins, and where every set-up and security flow ends. Reads only what the device remembers. */
export function resolveOnboarding(isTestnet: boolean, isAppStart: boolean): StartRoute {
  const account = getCurrentAddressNullable();
  if (!account) return canUpgradeAppState() ? 'WalletUpgrade' : 'Welcome';
  if (isAppStart && getLockAppWithAuthState()) return 'AppStartAuth';
  if (!isAddressSecured(account.address, isTestnet)) return 'BackupIntro';
  if (storage.getString(storageKindKey) === 'key-store' && !storage.getBoolean(keyStoreMigratedKey)) {
    return 'KeyStoreMigration';
  }
  if (!storage.getBoolean(wasPasscodeSetupShownKey) && getPasscodeState() !== PasscodeState.Set) {
    return 'PasscodeSetupInit';
  }
  return getLedgerSelected() ? 'LedgerApp' : 'Home';
}

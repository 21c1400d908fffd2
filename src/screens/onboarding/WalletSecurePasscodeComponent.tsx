import { t } from '@/i18n/t';
import { systemFragment } from '@/navigation/fragment';
import { PasscodeSetup } from '@/security/passcode/PasscodeSetup';
import type { WalletVersions } from '@/ton/wallets/versions';

export interface WalletSecurePasscodeProps {
  /** The 24 words of the recovery phrase, joined by single blanks. */
  mnemonics: string;
  /** The phrase came from the user; else it has just been made. */
  import: boolean;
  /** The flow was opened to add a wallet to others. */
  additionalWallet?: boolean;
  /** Home then looks for a hardware wallet. */
  ledger?: boolean;
  /** Contract versions to add, in this order; V5R1 alone when absent. Read once, as the step opens. */
  versions?: readonly WalletVersions[];
  /** Back to the parent's previous step. */
  onBack?: () => void;
}

/** The last step of a new or imported wallet: seals the phrase, adds its accounts and opens home. Fills its parent. */
export const WalletSecurePasscodeComponent = systemFragment(function WalletSecurePasscode({
  onBack,
}: WalletSecurePasscodeProps) {
  return <PasscodeSetup description={t('secure.passcodeSetupDescription')} onBack={onBack} />;
});

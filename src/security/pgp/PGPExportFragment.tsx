/*
 * Encrypts the selected wallet's recovery phrase to a recipient's public key and shows the result
 * for copying. The user pastes the key, and `encrypt` checks it, asks for the passcode, packs the
 * wallet's name, address and words, and puts the encrypted text into state. That text makes the
 * result section appear. The passcode also serves to create this device's own key pair if there is
 * none yet.
 */
import { NotificationFeedbackType, notificationAsync } from 'expo-haptics';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { useWalletSettings } from '@/core/preferences/walletSettings';
import { t } from '@/i18n/t';
import { systemFragment } from '@/navigation/fragment';
import { ellipsiseAddress } from '@/ui/addresses/ellipsiseAddress';
import { Avatar } from '@/ui/avatars/Avatar';
import { avatarColor } from '@/ui/avatars/avatarColors';
import { RoundButton } from '@/ui/components/RoundButton';
import { showAlert } from '@/ui/feedback/showAlert';
import { useToaster } from '@/ui/feedback/Toasts';
import { ToastDuration } from '@/ui/feedback/toastStack';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { useKeysAuth } from '../keys/KeysAuthProvider';
import { sayUnreadable } from '../keys/sayUnreadable';
import { useScreenshotWarning } from '../lock/useScreenshotWarning';
import { ArmorInput } from './components/ArmorInput';
import { ArmorText } from './components/ArmorText';
import { PGPScreen, Section } from './components/PGPScreen';
import { encryptWalletData, validatePGPPublicKey } from './message';
import { generateAndSavePGPKeyPair, hasPGPKeyPair } from './ownKeyPair';

const refuse = (message: string) => showAlert(t('common.error'), message);

/** Encrypts the selected wallet's recovery phrase for another device. */
export const PGPExportFragment = systemFragment(PGPExport);

function PGPExport() {
  const theme = useTheme();
  const toaster = useToaster();
  const account = useSelectedAccount();
  const [settings] = useWalletSettings(account?.address);
  const { authenticateWithPasscode } = useKeysAuth();
  const [recipientKey, setRecipientKey] = useState('');
  const [message, setMessage] = useState('');
  useScreenshotWarning();

  // Used on the screen and inside the encrypted data alike, so the recipient gets the fallback
  // name if the wallet has none.
  const name = settings.name || t('common.wallet');
  const address = account?.addressString ?? '';

  // Refusals return before any passcode is asked for. The order matters to the user: an empty
  // field is told apart from a key in the wrong format.
  const encrypt = async () => {
    // Pasted text often brings blank lines or spaces around it; the checks and the encryption both
    // use the trimmed key.
    const key = recipientKey.trim();
    if (!account) return refuse('No wallet selected');
    if (!key) return refuse("Please enter recipient's PGP public key");
    if (!validatePGPPublicKey(key)) return refuse('Invalid PGP public key format');
    try {
      // Gives the wallet's keys and the passcode from one prompt, so making the key pair below
      // needs no second one.
      const { keys, passcode } = await authenticateWithPasscode({
        selectedAccount: account,
        backgroundColor: 'surfaceOnBg',
      });
      // Authentication can succeed without readable keys. That has its own message and ends here,
      // before a key pair is made or anything is encrypted.
      if (!keys) return sayUnreadable();
      // The other direction then finds its keys ready.
      if (!hasPGPKeyPair()) await generateAndSavePGPKeyPair(passcode);
      // The words become one string with single spaces: ['one', 'two'] gives 'one two'.
      const wallet = { name, address, mnemonic: keys.mnemonics.join(' ') };
      // The format holds a list of wallets; this screen fills it with exactly one.
      setMessage(await encryptWalletData({ version: 1, wallets: [wallet] }, key));
    } catch {
      // Catches a failed authentication, key pair creation or encryption alike, and returns so
      // that the success signs below are skipped.
      return refuse('Failed to encrypt wallet');
    }
    // The encrypted text is already on the screen, so a device that can't vibrate must not turn
    // success into an error.
    notificationAsync(NotificationFeedbackType.Success).catch(() => {});
    toaster.show({ type: 'default', message: 'Encrypted successfully!', duration: ToastDuration.SHORT });
  };

  return (
    <PGPScreen
      title="PGP Export"
      purpose="Encrypt your current wallet seed phrase with PGP. Enter recipient's public key to create an encrypted backup."
      hasResult={message !== ''}
    >
      <Section title="Wallet to export">
        <View style={[styles.wallet, { backgroundColor: theme.surfaceOnBg }]}>
          <Avatar
            id={address}
            address={address}
            hash={settings.avatar}
            size={46}
            theme={theme}
            backgroundColor={avatarColor(address, settings.color)}
            borderWidth={0}
          />
          <View style={styles.names}>
            <Text numberOfLines={1} style={[Typography.semiBold17_24, { color: theme.textPrimary }]}>
              {name}
            </Text>
            <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>
              {ellipsiseAddress(address, { start: 4, end: 4 })}
            </Text>
          </View>
        </View>
      </Section>
      <Section title="Recipient's PGP Public Key">
        <ArmorInput kind="PGP PUBLIC KEY BLOCK" value={recipientKey} onValueChange={setRecipientKey} />
        <RoundButton
          title="🔐 Encrypt"
          loadingStatus="Encrypting..."
          disabled={!recipientKey.trim()}
          action={encrypt}
        />
      </Section>
      {message ? (
        <Section title="Encrypted Message" note="Tap to copy. Send this encrypted message to the recipient.">
          <ArmorText text={message} copyTitle="📋 Copy to Clipboard" />
        </Section>
      ) : null}
    </PGPScreen>
  );
}

/**
 * Lets a long name shrink and be cut to its one line instead of pushing past the card's edge.
 */
const styles = StyleSheet.create({
  wallet: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 16, borderRadius: 20 },
  names: { flexShrink: 1 },
});

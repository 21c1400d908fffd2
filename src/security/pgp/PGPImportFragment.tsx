/*
 * Receives a wallet that was encrypted to this device's public key. The screen first needs the key
 * pair in state: a stored one is unlocked with the passcode, otherwise a new one is created. Then
 * the public key can be shared and a message pasted, which `open` checks and hands to
 * `importWallet` with the pair. A successful import fills `imported`, which shows the closing card
 * and stops a second import.
 */
import { NotificationFeedbackType, notificationAsync } from 'expo-haptics';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { getCurrentAddress } from '@/core/appState/appState';
import { errorText, warn } from '@/core/log';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { systemFragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { RoundButton } from '@/ui/components/RoundButton';
import { showAlert } from '@/ui/feedback/showAlert';
import { useToaster } from '@/ui/feedback/Toasts';
import { ToastDuration } from '@/ui/feedback/toastStack';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { useKeysAuth } from '../keys/KeysAuthProvider';
import { useScreenshotWarning } from '../lock/useScreenshotWarning';
import { ArmorInput } from './components/ArmorInput';
import { ArmorText } from './components/ArmorText';
import { PGPScreen, Section } from './components/PGPScreen';
import { ImportRefusedError, importWallet } from './importWallet';
import { type PGPKeyPair, validatePGPMessage } from './message';
import { generateAndSavePGPKeyPair, hasPGPKeyPair, loadPGPKeyPair } from './ownKeyPair';

const refuse = (message: string) => showAlert(t('common.error'), message);

/** Shows this device's public key, and adds the wallet of a message that was encrypted to it. */
export const PGPImportFragment = systemFragment(PGPImport);

function PGPImport() {
  const theme = useTheme();
  const toaster = useToaster();
  const navigation = useTypedNavigation();
  const { isTestnet } = useNetwork();
  const { authenticateWithPasscode } = useKeysAuth();
  // Read once, on the first render. It needs no update after `create`, because a pair in state is
  // looked at before this flag.
  const [hasPair] = useState(hasPGPKeyPair);
  // Null until unlocked or created, and held in this component's state from then on.
  const [pair, setPair] = useState<PGPKeyPair | null>(null);
  const [message, setMessage] = useState('');
  // The finished wallet's label and the sign that the import is done, in one: empty means not yet.
  const [imported, setImported] = useState('');
  useScreenshotWarning();

  // Prompts anew on each call, for the address that is current at that moment. A prompt that fails
  // rejects, and the caller's catch deals with it.
  const askForPasscode = async () =>
    (await authenticateWithPasscode({ selectedAccount: getCurrentAddress(), backgroundColor: 'surfaceOnBg' })).passcode;
  const celebrate = (text: string, duration: number) => {
    // A failed vibration is dropped, or it would surface as an unhandled rejection.
    notificationAsync(NotificationFeedbackType.Success).catch(() => {});
    toaster.show({ type: 'default', message: text, duration });
  };

  const unlock = async () => {
    try {
      // The prompt comes first, as the stored pair is loaded with the passcode. A load that gives
      // nothing is told to the user; an error thrown by the prompt or the load goes to the log
      // alone.
      const stored = await loadPGPKeyPair(await askForPasscode());
      if (stored) setPair(stored);
      else refuse('Failed to load PGP keypair');
    } catch (error) {
      warn(`Failed to load PGP keypair: ${errorText(error)}`);
    }
  };

  const create = async () => {
    try {
      // The pair reaches the state only after it has been generated and saved, so a public key
      // that failed to save is never shown for sharing.
      setPair(await generateAndSavePGPKeyPair(await askForPasscode()));
      celebrate('PGP keypair created!', ToastDuration.SHORT);
    } catch (error) {
      warn(`Failed to generate PGP keypair: ${errorText(error)}`);
      refuse('Failed to generate PGP keypair');
    }
  };

  // Checks run from the cheapest mistake to name, an empty field, to the message's format, and
  // each returns before the import starts.
  const open = async () => {
    const text = message.trim();
    if (!text) return refuse('Please paste the encrypted message');
    // Decrypting takes the private half, so a pair without it is refused as if there were none.
    if (!pair?.privateKey) return refuse('No keypair available. Please load or create one.');
    if (!validatePGPMessage(text)) return refuse('Invalid PGP encrypted message format');
    try {
      // The passcode prompt is passed as a function, not as a result, which leaves it to the
      // import whether and when to ask.
      const { name, versions } = await importWallet(text, pair, isTestnet, askForPasscode);
      // A wallet 'Main' with versions 'A' and 'B' becomes 'Main (A, B)'.
      setImported(`${name} (${versions.join(', ')})`);
      celebrate(`Wallet "${name}" imported!`, ToastDuration.LONG);
    } catch (error) {
      // An `ImportRefusedError` carries words fit for the user and is shown as it is. Other errors
      // get the general hint about the wrong public key, so their own text doesn't reach the
      // screen.
      refuse(
        error instanceof ImportRefusedError
          ? error.message
          : 'Failed to decrypt message. Make sure the message was encrypted with your public key.',
      );
    }
  };

  // One of three views is drawn, in this order: the pair's key and the message field, the unlock
  // button, or the create button. Setting `pair` is what moves the screen on from either button.
  return (
    <PGPScreen
      title="PGP Import"
      purpose="Import a wallet from a PGP encrypted backup. Share your public key with the sender, then paste the encrypted message below."
      hasResult={imported !== ''}
    >
      {pair ? (
        <>
          <Section title="Your Public Key" note="Share this with the sender so they can encrypt the backup for you.">
            <ArmorText text={pair.publicKey} copyTitle="📋 Copy Public Key" />
          </Section>
          <Section title="Encrypted Message" note="Paste the encrypted message you received.">
            <ArmorInput kind="PGP MESSAGE" value={message} onValueChange={setMessage} />
            <RoundButton
              title="📥 Import Wallet"
              loadingStatus="Importing..."
              disabled={!message.trim() || imported !== ''}
              action={open}
            />
          </Section>
        </>
      ) : hasPair ? (
        <Section title="Your Public Key" note="Your PGP keypair is stored securely. Unlock to view your public key.">
          <RoundButton title="🔓 Unlock PGP Keypair" loadingStatus="Loading..." action={unlock} />
        </Section>
      ) : (
        <Section
          title="Your Public Key"
          note="You don't have a PGP keypair yet. Create one to receive encrypted wallet backups."
        >
          <RoundButton title="🔐 Create PGP Keypair" loadingStatus="Creating..." action={create} />
        </Section>
      )}
      {imported ? (
        <View role="status" style={[styles.done, { backgroundColor: theme.surfaceOnBg }]}>
          <Text style={[Typography.semiBold17_24, { color: theme.textPrimary }]}>✅ Import Complete</Text>
          <Text style={[Typography.regular15_20, styles.centred, { color: theme.textSecondary }]}>
            Wallet "{imported}" imported successfully
          </Text>
          <RoundButton title="Done" onPress={() => navigation.navigateAndReplaceAll('Home')} style={styles.wide} />
        </View>
      ) : null}
    </PGPScreen>
  );
}

/**
 * `done` centres its children, which would shrink the button to its content, so `wide` stretches
 * it back over the card.
 */
const styles = StyleSheet.create({
  done: { alignItems: 'center', gap: 8, padding: 20, borderRadius: 20 },
  centred: { textAlign: 'center' },
  wide: { alignSelf: 'stretch', marginTop: 8 },
});

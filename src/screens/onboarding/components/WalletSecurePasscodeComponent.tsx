import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { getAppState, getCurrentAddress, type WalletAccount } from '@/core/appState/appState';
import { captureError } from '@/core/log';
import { useNetwork } from '@/core/network';
import { bounceableWalletFormatAtom } from '@/core/preferences/addressFormats';
import { rootStore } from '@/core/stores/rootStore';
import { t } from '@/i18n/t';
import { systemFragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isOldAndroid } from '@/platform/isOldAndroid';
import { accountsOfPhrase } from '@/security/keys/accountsOfPhrase';
import { type DeviceEncryption, getDeviceEncryption } from '@/security/keys/deviceEncryption';
import { useKeysAuth } from '@/security/keys/KeysAuthProvider';
import { AuthRejectReason } from '@/security/keys/keysAuth';
import { forgetIfNew } from '@/security/keys/newPhrase';
import { useLongAbsence } from '@/security/lock/useLongAbsence';
import { PasscodeSetup } from '@/security/passcode/PasscodeSetup';
import { useLogoutAndReset } from '@/security/removal/logoutAndReset';
import { utf8 } from '@/ton/bytes';
import { WalletVersions } from '@/ton/wallets/versions';
import { LoadingIndicator } from '@/ui/components/LoadingIndicator';
import { useAction } from '@/ui/components/useAction';
import { showAlert } from '@/ui/feedback/showAlert';
import { showStorageError } from '@/ui/feedback/showStorageError';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { addWallets, removeWallets } from '../data/addWallets';
import { finishSetup } from '../data/finishSetup';
import { sealFirstPhrase, sealFurtherPhrase } from '../data/sealPhrase';
import { StepHeader } from './StepHeader';
import { WalletSecureComponent } from './WalletSecureComponent';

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
  /** Back to the parent's previous step, for the back key too. */
  onBack?: () => void;
  /** Hears how long nobody was there, in milliseconds, while whoever holds the phone can still choose the PIN code. */
  onLongAbsence?: (away: number) => void;
}

interface Offer {
  passcode: string;
  encryption: DeviceEncryption;
  /** They go again if the user does. */
  added: readonly WalletAccount[];
  /** Then these are the next new wallet's words again, if they were. */
  keepWords: () => void;
}

/**
 * The last step of a new or imported wallet: seals the phrase, adds its accounts and opens home. Takes the whole screen
 * and keeps clear of the device's edges itself.
 */
export const WalletSecurePasscodeComponent = systemFragment(WalletSecurePasscode);

function WalletSecurePasscode({
  mnemonics,
  import: isImport,
  additionalWallet = false,
  ledger,
  versions: givenVersions = [WalletVersions.v5R1],
  onBack,
  onLongAbsence,
}: WalletSecurePasscodeProps) {
  const theme = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  const { isTestnet } = useNetwork();
  const navigation = useTypedNavigation();
  const { authenticateWithPasscode } = useKeysAuth();
  const logoutAndReset = useLogoutAndReset();
  const [versions] = useState(givenVersions);
  // Decided once, whatever comes or goes meanwhile.
  const [isFirst] = useState(() => getAppState().addresses.length === 0);
  const [isBusy, run] = useAction();
  const [offer, setOffer] = useState<Offer | null>(null);
  const hasLeft = useRef(false);
  /** Since a long absence: whoever went back from the offer could choose another PIN code, and have the wallet. */
  const [isFinal, setFinal] = useState(false);
  useLongAbsence((away) => {
    if (isBusy || offer) setFinal(true);
    else if (isFirst) onLongAbsence?.(away);
  });

  const goBack = onBack ?? navigation.goBack;
  const leave = () => {
    hasLeft.current = true;
    goBack();
  };
  const openHome = () => navigation.navigateAndReplaceHome({ ledger });
  const finish = () => {
    finishSetup({ isImport, additionalWallet, isTestnet });
    openHome();
  };
  const attempt = (work: () => Promise<void>) =>
    run(() =>
      work().catch((error) => {
        // The pad has closed by itself. Whoever takes up the phone next finds no words here, and no wallet half-way in.
        if (error === AuthRejectReason.Canceled) {
          showAlert(t('security.auth.canceled.title'), t('security.auth.canceled.message'));
          return navigation.navigateAndReplaceHome();
        }
        captureError(error, 'secureWallet:add');
        showStorageError();
      }),
    );

  const phrase = utf8.encode(mnemonics);
  const deriveAccounts = () => accountsOfPhrase(mnemonics.split(' '), versions, isTestnet);

  const addFirst = async (passcode: string) => {
    const accounts = await deriveAccounts();
    const encryption = isOldAndroid ? 'none' : await getDeviceEncryption().catch(() => 'none' as const);
    const secretKeyEnc = await sealFirstPhrase(phrase, passcode);
    // From here on nothing waits: no other key can come before the accounts, and none of them is without a way on.
    if (hasLeft.current) return;
    rootStore().set(bounceableWalletFormatAtom, false);
    const added = addWallets(
      accounts.map((account) => ({ ...account, secretKeyEnc })),
      isTestnet,
    );
    const keepWords = forgetIfNew(mnemonics);
    if (encryption === 'none') openHome();
    else setOffer({ passcode, encryption, added, keepWords });
  };

  const addFurther = async () => {
    // Made while the user answers, so that home follows at once.
    const derivation = deriveAccounts();
    const secretKeyEnc = await sealFurtherPhrase(phrase, {
      askForPasscode: async () => (await authenticateWithPasscode({ selectedAccount: getCurrentAddress() })).passcode,
      goBack,
      openBiometricsSetup: () => navigation.navigate('BiometricsSetup'),
      reset: () => logoutAndReset(true),
    });
    const accounts = await derivation;
    if (!secretKeyEnc || hasLeft.current) return;
    addWallets(
      accounts.map((account) => ({ ...account, secretKeyEnc })),
      isTestnet,
    );
    forgetIfNew(mnemonics);
    finish();
  };
  const start = useEffectEvent(() => {
    if (!isFirst) attempt(addFurther);
  });
  useEffect(() => start(), []);

  const takeBack = ({ added, keepWords }: Offer) => {
    removeWallets(added, isTestnet);
    keepWords();
    setOffer(null);
  };

  const background = isImport && { backgroundColor: theme.backgroundPrimary };
  return (
    <View style={[styles.fill, background, { paddingTop: top, paddingBottom: Math.max(bottom, 16) }]}>
      {isBusy || !isFirst ? (
        <>
          <StepHeader onBack={leave} />
          <View style={styles.loading}>
            <LoadingIndicator simple />
          </View>
        </>
      ) : offer ? (
        <WalletSecureComponent
          deviceEncryption={offer.encryption}
          passcode={offer.passcode}
          callback={(isSecured) => (isSecured || isFinal ? finish() : takeBack(offer))}
          onLater={finish}
        />
      ) : (
        <PasscodeSetup
          description={t('secure.passcodeSetupDescription')}
          onReady={(passcode) => attempt(() => addFirst(passcode))}
          onBack={onBack}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  loading: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', pointerEvents: 'none' },
});

/*
 * Asks for the keys as soon as it opens, and shows the words only if authenticate succeeds; a
 * failure leaves the screen. The name of the route decides the header, the layout and whether
 * there is a button to confirm. The phrase lives in this component's state alone, and a long
 * absence clears it and leaves too. Confirming marks the address as secured before it navigates.
 */
import { useRoute } from '@react-navigation/native';
import { useEffect, useEffectEvent, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AppsFlyerEvent, trackAppsFlyerEvent } from '@/core/analytics/attribution';
import { getBackup } from '@/core/appState/appState';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { markAddressSecured } from '@/core/appState/backupMarks';
import { useNetwork } from '@/core/network';
import { useWalletSettings } from '@/core/preferences/walletSettings';
import { t } from '@/i18n/t';
import { closeWhenOnTop } from '@/navigation/closeWhenOnTop';
import { systemFragment, useParams } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import { useKeysAuth } from '@/security/keys/KeysAuthProvider';
import { useLongAbsence } from '@/security/lock/useLongAbsence';
import { useScreenshotWarning } from '@/security/lock/useScreenshotWarning';
import { useKnownWallets } from '@/sync/parties/knownWallets';
import { Avatar } from '@/ui/avatars/Avatar';
import { avatarColor } from '@/ui/avatars/avatarColors';
import { Heading } from '@/ui/components/Heading';
import { RoundButton } from '@/ui/components/RoundButton';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { CopyWordsButton } from './components/CopyWordsButton';
import { MnemonicsView } from './components/MnemonicsView';

/**
 * Shows a wallet's words to whoever can open them: before home ("WalletBackupInit", which also notes that they are
 * saved), from the settings ("WalletBackup") or on the way out ("WalletBackupLogout").
 */
export const WalletBackupFragment = systemFragment(WalletBackupScreen);

function WalletBackupScreen() {
  const theme = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  const { isTestnet } = useNetwork();
  const navigation = useTypedNavigation();
  // Read only for the button that confirms, which the first of the three routes alone has.
  const { back } = useParams<'WalletBackupInit'>();
  const route = useRoute().name;
  const isInit = route === 'WalletBackupInit';
  const { authenticate } = useKeysAuth();
  const selected = useSelectedAccount();
  // The wallet stays the same while the screen is open, even if it is deleted meanwhile.
  const [account] = useState(() => selected ?? getBackup());
  // Undefined until the keys are opened, and again after a long absence. Meanwhile the screen
  // shows nothing but its header.
  const [phrase, setPhrase] = useState<string>();
  useScreenshotWarning();

  // While the lock screen lies over the first screen, that one seems to have another behind it.
  const leave = () =>
    closeWhenOnTop(navigation.base, () =>
      navigation.base.canGoBack() ? navigation.goBack() : navigation.replace('BackupIntro'),
    );
  // There is a handler only while the words are held. An absence during the authentication
  // therefore does not close the screen from here.
  useLongAbsence(
    phrase === undefined
      ? undefined
      : () => {
          // The words go first, so they are off the screen even if leaving takes a while or
          // closeWhenOnTop has to wait.
          setPhrase(undefined);
          leave();
        },
  );
  // As an effect event it sees the latest inset and the latest leave without being a dependency.
  // The effect below can so run once per mount, and a new inset does not ask the user to
  // authenticate again.
  const open = useEffectEvent(async (isHere: () => boolean) => {
    try {
      const { mnemonics } = await authenticate({
        selectedAccount: account,
        cancelable: true,
        backgroundColor: 'surfaceOnBg',
        containerStyle: { paddingBottom: bottom + 56 },
      });
      // The screen may have gone while the user was being asked. Then the words are not put into
      // state, and a failure does not navigate a second time. The words are joined by single
      // blanks, the form in which the views below take them.
      if (isHere()) setPhrase(mnemonics.join(' '));
    } catch {
      // The user knows why.
      if (isHere()) leave();
    }
  });
  // The flag belongs to this run of the effect, and open gets a function instead of its value, so
  // that it sees the change made by the cleanup after its await.
  useEffect(() => {
    let isHere = true;
    open(() => isHere);
    return () => {
      isHere = false;
    };
  }, []);

  // Marks the account that was fixed when the screen opened, whose words were shown, and not
  // whichever is selected by now. With back set the user returns to where they came from, and the
  // button says that they are done; without it home takes over.
  const confirm = () => {
    trackAppsFlyerEvent(AppsFlyerEvent.BackupPhraseConfirmed);
    markAddressSecured(account.address);
    if (back) navigation.goBack();
    else navigation.navigateAndReplaceHome();
  };

  // Decides both the card's colour and the space at the top. On iOS the settings and logout routes
  // take the elevated surface and no top inset; on Android all three routes keep the inset.
  const onElevation = isIos && !isInit;
  const card = { backgroundColor: onElevation ? theme.surfaceOnElevation : theme.surfaceOnBg };
  return (
    <View style={[styles.screen, { paddingTop: onElevation ? 0 : top, paddingBottom: isIos ? 0 : bottom }]}>
      {route === 'WalletBackup' ? (
        <ScreenHeader title={t('create.backupTitle')} onClosePressed={leave} />
      ) : (
        <ScreenHeader title={isInit ? undefined : t('common.logout')} onBackPressed={leave} style={styles.header} />
      )}
      {phrase ? (
        <ScrollView contentContainerStyle={styles.content}>
          {isInit ? (
            <>
              <Heading title={t('create.backupTitle')} text={t('create.backupSubtitle')} />
              <MnemonicsView mnemonics={phrase} />
            </>
          ) : (
            <>
              <View style={styles.owned}>
                <MnemonicsView mnemonics={phrase} style={[styles.ownedCard, card]} />
                <View style={styles.owner}>
                  <OwnerAvatar address={account.address.toString({ testOnly: isTestnet })} />
                </View>
              </View>
              <Text style={[Typography.regular17_24, styles.hint, { color: theme.textSecondary }]}>
                {t('create.backupSubtitle')}
              </Text>
            </>
          )}
          {isTestnet ? <CopyWordsButton mnemonics={phrase} /> : null}
          {isInit ? (
            <RoundButton title={t(back ? 'common.done' : 'create.okSaved')} onPress={confirm} style={styles.button} />
          ) : null}
        </ScrollView>
      ) : null}
    </View>
  );
}

/**
 * The layout below is built on half of this. The card starts 38.5 down, so its upper edge runs
 * through the middle of the avatar. Its own padding of 58.5 puts the words at 97, which is 20
 * below the avatar's end at 77.
 */
const avatarSize = 77;

/** `address` is friendly. */
function OwnerAvatar({ address }: { address: string }) {
  const theme = useTheme();
  // The same string looks up the settings and identifies the avatar, so it has to be in the form
  // for the current network, as the caller makes it.
  const [{ avatar, color }] = useWalletSettings(address);
  return (
    <Avatar
      id={address}
      address={address}
      size={avatarSize}
      theme={theme}
      borderWidth={0}
      hash={avatar}
      backgroundColor={avatarColor(address, color)}
      knownWallets={useKnownWallets(useNetwork().isTestnet)}
    />
  );
}

/**
 * The content grows to the height of the screen, and the button's automatic margin takes what is
 * free. It sits at the bottom when the words are few and follows them when they scroll.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  header: { paddingHorizontal: 16 },
  content: { flexGrow: 1, padding: 16, gap: 24 },
  owned: { paddingTop: avatarSize / 2 },
  ownedCard: { paddingTop: avatarSize / 2 + 20 },
  owner: { position: 'absolute', top: 0, alignSelf: 'center' },
  hint: centredText,
  button: { marginTop: 'auto' },
});

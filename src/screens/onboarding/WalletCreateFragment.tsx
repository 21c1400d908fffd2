/*
 * Goes through two stages, held in phrase and isSaved: first the words are shown, then the same
 * string goes to the component that secures the wallet. A missing phrase makes the effect ask
 * newPhrase for one. Going back from the second stage, or an absence after which the phrase was
 * forgotten, clears both values and starts over from there.
 */
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AppsFlyerEvent, trackAppsFlyerEvent } from '@/core/analytics/attribution';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { systemFragment, useParams } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import { forgetNewPhrase, newPhrase, replacesShownPhrase, showNewPhrase } from '@/security/keys/newPhrase';
import { useLongAbsence } from '@/security/lock/useLongAbsence';
import { useScreenshotWarning } from '@/security/lock/useScreenshotWarning';
import { Heading } from '@/ui/components/Heading';
import { LoadingIndicator } from '@/ui/components/LoadingIndicator';
import { RoundButton } from '@/ui/components/RoundButton';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { TapShield } from '@/ui/components/TapShield';
import { showAlert } from '@/ui/feedback/showAlert';
import { CopyWordsButton } from './components/CopyWordsButton';
import { MnemonicsView } from './components/MnemonicsView';
import { WalletSecurePasscodeComponent } from './components/WalletSecurePasscodeComponent';

/** Shows the words of a new wallet, then secures just these, whatever is forgotten meanwhile. */
export const WalletCreateFragment = systemFragment(WalletCreateScreen);

function WalletCreateScreen() {
  const { top, bottom } = useSafeAreaInsets();
  const { isTestnet } = useNetwork();
  const { goBack } = useTypedNavigation();
  const { additionalWallet, ledger } = useParams<'WalletCreate'>();
  const [phrase, setPhrase] = useState<string>();
  const [isSaved, setSaved] = useState(false);
  // The warning is needed only while the words can be seen, so it ends with the first stage.
  useScreenshotWarning(!isSaved);
  // Clearing the phrase is what makes the effect below run again and fetch words.
  const showWords = () => {
    // Others, if these have been out of sight for too long.
    setPhrase(undefined);
    setSaved(false);
  };
  // forgetNewPhrase decides by the time away. If it forgets nothing, the user stays at the same
  // stage with the same words.
  const comeBack = (away: number) => {
    if (forgetNewPhrase(away)) showWords();
  };
  // Serves the first stage only. In the second, the securing component is given comeBack as
  // onLongAbsence instead.
  useLongAbsence(phrase && !isSaved ? comeBack : undefined);

  // Has three cases: nothing to do once the words are saved, a note that they are on show while
  // they are, and a request for words when there are none.
  useEffect(() => {
    if (isSaved) return;
    // The result goes to React as the cleanup, which is due when the words are cleared or
    // confirmed, or when the screen closes.
    if (phrase) return showNewPhrase(phrase);
    let isHere = true;
    let closeAlert = () => false;
    // If these words replace others that were already shown, the user first has to press OK. Until
    // then the phrase stays undefined and the loading indicator remains, so nobody goes on copying
    // a mixture of the two.
    newPhrase().then((words) => {
      if (!isHere) return;
      const show = () => setPhrase(words);
      if (!replacesShownPhrase()) show();
      else closeAlert = showAlert(t('create.newWords'), undefined, [{ text: t('common.ok'), onPress: show }]);
    });
    // Words that arrive late are ignored, and an open alert is closed, so its button cannot put
    // words into a screen that has gone. Before there is an alert, closeAlert does nothing.
    return () => {
      isHere = false;
      closeAlert();
    };
  }, [phrase, isSaved]);

  // Has to stay below the hooks: a return above them would change their number between renders,
  // which React forbids.
  if (phrase && isSaved) {
    return (
      <WalletSecurePasscodeComponent
        mnemonics={phrase}
        import={false}
        additionalWallet={additionalWallet}
        ledger={ledger}
        onBack={showWords}
        onLongAbsence={comeBack}
      />
    );
  }

  const confirm = () => {
    trackAppsFlyerEvent(AppsFlyerEvent.BackupPhraseConfirmed);
    setSaved(true);
  };
  return (
    <View style={[styles.screen, { paddingTop: top, paddingBottom: isIos ? 0 : bottom }]}>
      <ScreenHeader onBackPressed={goBack} style={styles.header} />
      {phrase ? (
        <>
          <ScrollView contentContainerStyle={styles.content}>
            <Heading title={t('create.backupTitle')} text={t('create.backupSubtitle')} />
            <MnemonicsView mnemonics={phrase} />
            {isTestnet ? <CopyWordsButton mnemonics={phrase} /> : null}
            {/* Behind the last word: whoever reaches it has seen them all. */}
            <RoundButton title={t('create.okSaved')} onPress={confirm} style={styles.button} />
          </ScrollView>
          <TapShield ms={1000} />
        </>
      ) : (
        <View style={styles.waiting}>
          <LoadingIndicator simple />
        </View>
      )}
    </View>
  );
}

/**
 * The waiting layer lies over the whole screen, header included. It lets touches through, so the
 * user can still go back while the words are being made.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  header: { paddingHorizontal: 16 },
  content: { flexGrow: 1, padding: 16, gap: 24 },
  button: { marginTop: 'auto' },
  waiting: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', pointerEvents: 'none' },
});

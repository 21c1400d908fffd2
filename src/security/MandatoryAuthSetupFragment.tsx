/*
 * Asks the user to confirm that the recovery words are kept and then turns the app lock on, after
 * an authentication if it was off. The screen that opened this one learns the result through a
 * callback, which gets one answer: yes after success, no after the back button or when the screen
 * goes away by other means. A failed or cancelled authentication gives no answer, and the screen
 * stays open.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { getCurrentAddress } from '@/core/appState/appState';
import { useLockAppWithAuthState } from '@/core/preferences/appLock';
import { t } from '@/i18n/t';
import { fragment, useParams } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isAndroid } from '@/platform/os';
import { CheckBox } from '@/ui/components/CheckBox';
import { RoundButton } from '@/ui/components/RoundButton';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { YieldingScene } from '@/ui/drawings/Scene';
import { useToaster } from '@/ui/feedback/Toasts';
import { Icon } from '@/ui/icons/Icon';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { useKeysAuth } from './keys/KeysAuthProvider';
import { AuthRejectReason } from './keys/keysAuth';

/** A lower screen has no picture, so that the tick box is in sight. */
const SHORT = 600;

/** Has the user turn the app lock on before the app shows banking products. */
export const MandatoryAuthSetupFragment = fragment(MandatoryAuthSetupScreen);

function MandatoryAuthSetupScreen() {
  const theme = useTheme();
  const { height } = useWindowDimensions();
  const { top, bottom } = useSafeAreaInsets();
  const navigation = useTypedNavigation();
  const toaster = useToaster();
  const { authenticate } = useKeysAuth();
  const [isLockOn, setLockOn] = useLockAppWithAuthState();
  // Not saved anywhere: it starts unticked at each visit and does no more than enable the button.
  const [hasWordsSafe, setHasWordsSafe] = useState(false);
  const answer = useOneAnswer(useParams<'MandatoryAuthSetup'>().callback);

  // Both calls run in one go. If the answer had to wait, the cleanup of the closing screen could
  // say no first, and that would count.
  const close = (isSecured: boolean) => {
    navigation.goBack();
    answer(isSecured);
  };
  const secure = async () => {
    try {
      // With the lock already on there is nothing to change, so the user is not asked again and
      // the answer is yes.
      if (!isLockOn) {
        await authenticate({
          selectedAccount: getCurrentAddress(),
          cancelable: true,
          backgroundColor: 'elevation',
        });
        // Stands after the await, so a rejected authentication never turns the lock on.
        setLockOn(true);
      }
    } catch (reason) {
      // Three cases: a cancel gets its own toast, another listed reason gets none here, and
      // anything else gets the general error.
      const isExplained = Object.values<unknown>(AuthRejectReason).includes(reason);
      if (reason === AuthRejectReason.Canceled) {
        toaster.show({ type: 'default', message: t('security.auth.canceled.title') });
      } else if (!isExplained) {
        toaster.show({ type: 'default', message: t('products.tonConnect.errors.unknown') });
      }
      // Leaves without an answer, so the user can press the button again.
      return;
    }
    close(true);
  };

  // The picture is left out below 600: a window 599 high has none, one of 600 shows it.
  return (
    <View style={[styles.screen, { paddingTop: isAndroid ? top : 0, paddingBottom: bottom }]}>
      <ScreenHeader onBackPressed={() => close(false)} style={styles.header} />
      <ScrollView contentContainerStyle={styles.content}>
        <Text role="heading" style={[Typography.semiBold32_38, styles.text, { color: theme.textPrimary }]}>
          {t('mandatoryAuth.title')}
        </Text>
        <Text style={[Typography.regular17_24, styles.text, { color: theme.textSecondary }]}>
          {t('mandatoryAuth.description')}
        </Text>
        <View style={[styles.warning, { borderColor: theme.warning }]}>
          <Icon name="warning" color={theme.warning} />
          <Text style={[Typography.regular15_20, styles.warningText, { color: theme.textPrimary }]}>
            {t('mandatoryAuth.alert')}
          </Text>
        </View>
        {height < SHORT ? null : <YieldingScene name="backup" size={220} />}
        <View style={styles.actions}>
          <CheckBox checked={hasWordsSafe} onToggle={setHasWordsSafe} text={t('mandatoryAuth.confirmDescription')} />
          <RoundButton title={t('mandatoryAuth.action')} disabled={!hasWordsSafe} action={secure} />
          <RoundButton
            title={t('settings.backupKeys')}
            display="secondary"
            onPress={() => navigation.navigate('WalletBackup', { back: true })}
          />
        </View>
      </ScrollView>
    </View>
  );
}

/** The first answer counts. A screen that goes away without one, by whatever way, answers no. */
function useOneAnswer(callback: ((isSecured: boolean) => void) | undefined) {
  // A ref and not state, because the mark must hold at once, also for a call made before the next
  // drawing.
  const isAnswered = useRef(false);
  const answer = (isSecured: boolean) => {
    if (isAnswered.current) return;
    // Set before the callback runs, so an answer given from within it is ignored.
    isAnswered.current = true;
    callback?.(isSecured);
  };
  // The cleanup runs once, at the unmount, but the effect event lets it call the callback of the
  // latest drawing rather than the first.
  const gone = useEffectEvent(() => answer(false));
  useEffect(() => () => gone(), []);
  return answer;
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  header: { paddingHorizontal: 16 },
  content: { flexGrow: 1, padding: 16, gap: 12 },
  text: centredText,
  warning: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginVertical: 8,
    padding: 16,
    borderWidth: 1,
    borderRadius: 20,
  },
  warningText: { flex: 1 },
  actions: { marginTop: 'auto', paddingTop: 4, gap: 16 },
});

/*
 * Draws a sheet at the lower edge on iOS, and a full page with a header and a drawing on Android.
 * Both buttons go through goOn, which on iOS first closes this screen and then opens the next. The
 * way by words makes a detour over the terms if they have not been accepted; the way to the
 * hardware wallet goes to its own onboarding without that check.
 */
import { Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { MixpanelEvent } from '@/core/analytics/events';
import { trackEvent } from '@/core/analytics/mixpanel';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { systemFragment } from '@/navigation/fragment';
import type { RootRoutes } from '@/navigation/routes';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import { Heading } from '@/ui/components/Heading';
import { RoundButton } from '@/ui/components/RoundButton';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { Scene } from '@/ui/drawings/Scene';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { isTermsAccepted } from './data/terms';

/** Asks how an existing wallet comes in: by its words, or from a hardware wallet. */
export const WalletImportSelectorFragment = systemFragment(WalletImportSelectorScreen);

function WalletImportSelectorScreen() {
  const theme = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  const { isTestnet } = useNetwork();
  const { navigate, goBack } = useTypedNavigation();

  // Takes a function so that the route is chosen when the timer fires, right before the
  // navigation. The terms are thus looked up at that moment and not at the press.
  const goOn = (route: () => Extract<keyof RootRoutes, 'WalletImport' | 'LegalImport' | 'LedgerOnboarding'>) => {
    // On Android the choice stays below the next screen.
    if (isIos) goBack();
    // The zero delay lets the press handler finish, with its goBack on iOS, before the next
    // navigation is asked for.
    setTimeout(() => navigate(route()), 0);
  };
  // The event is sent at the press, so it also counts those who then stop at the terms.
  const enterWords = () => {
    trackEvent(MixpanelEvent.WalletImport, undefined, isTestnet, true);
    goOn(() => (isTermsAccepted() ? 'WalletImport' : 'LegalImport'));
  };

  // The pressable layer comes first and so lies behind the sheet: a press beside the sheet goes
  // back. It is hidden from screen readers. On iOS the sheet's height is 294 plus the bottom inset
  // and 16, or plus 32 where there is no inset: an inset of 34 gives 344, none gives 326.
  return (
    <View style={styles.screen}>
      <Pressable aria-hidden tabIndex={-1} onPress={goBack} style={StyleSheet.absoluteFill} />
      {isIos ? null : <ScreenHeader onClosePressed={goBack} style={{ paddingTop: top }} />}
      <View
        style={[
          styles.sheet,
          isIos
            ? { backgroundColor: theme.elevation, height: 294 + (bottom ? bottom + 16 : 32) }
            : { backgroundColor: theme.backgroundPrimary, flex: 1, paddingBottom: bottom + 16 },
        ]}
      >
        {isIos ? null : (
          <View style={styles.picture}>
            <Scene name="hardwareWallet" fits />
          </View>
        )}
        <Heading
          title={t('walletImportSelector.title')}
          text={t('walletImportSelector.description')}
          style={styles.words}
        />
        <RoundButton title={t('walletImportSelector.seed')} onPress={enterWords} />
        <RoundButton
          title={t('hardwareWallet.actions.connect')}
          display="secondary"
          onPress={() => goOn(() => 'LedgerOnboarding')}
        />
      </View>
    </View>
  );
}

/**
 * The screen pushes its content to the lower edge, which places the iOS sheet with its fixed
 * height. On Android the sheet has flex 1 and fills what the header leaves.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: 'flex-end' },
  sheet: { padding: 16, gap: 16, borderTopLeftRadius: 20, borderTopRightRadius: 20 },
  picture: { flex: 1 },
  words: { marginBottom: 16 },
});

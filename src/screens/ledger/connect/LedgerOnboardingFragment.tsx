/*
 * Shows a title, a text and a picture that explain the order of steps, with one button that goes
 * on to LegalCreate. The flag in its params tells that screen that the user came for a Ledger.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n/t';
import { systemFragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import { Heading } from '@/ui/components/Heading';
import { RoundButton } from '@/ui/components/RoundButton';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { LedgerPicture } from './components/LedgerPicture';

/** Tells a user without any wallet why one is made before their device is connected. */
export const LedgerOnboardingFragment = systemFragment(LedgerOnboardingScreen);

function LedgerOnboardingScreen() {
  // The bottom inset is added to the margin: with an inset of 34 the button ends 50 above the
  // edge.
  const { top, bottom } = useSafeAreaInsets();
  const { navigate, goBack } = useTypedNavigation();
  // The button stands outside the scrolling part, so it stays in view when a long text or a large
  // font needs scrolling.
  return (
    <View style={[styles.screen, { paddingTop: isIos ? 16 : top, paddingBottom: bottom + 16 }]}>
      <ScreenHeader onBackPressed={goBack} />
      <ScrollView contentContainerStyle={styles.content}>
        <Heading title={t('ledgerOnboarding.title')} text={t('ledgerOnboarding.description')} />
        <View style={styles.picture}>
          <LedgerPicture />
        </View>
      </ScrollView>
      <RoundButton title={t('ledgerOnboarding.button')} onPress={() => navigate('LegalCreate', { ledger: true })} />
    </View>
  );
}

/**
 * flexGrow lets the content fill a tall screen, with the picture in the middle of what is left,
 * and still grow beyond a small one.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, paddingHorizontal: 16 },
  content: { flexGrow: 1, gap: 16, paddingVertical: 16 },
  picture: { flexGrow: 1, justifyContent: 'center' },
});

/*
 * Holds the user at the terms until the box is ticked and continue is pressed, then gives way to
 * WalletCreate or WalletImport, depending on the name of the route. The press itself does not
 * navigate: it sets isGoingOn, and an effect moves on once the screen is focused and ready. Each
 * change of the box is noted at once, before any press of continue.
 */
import { useIsFocused, useRoute } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n/t';
import { systemFragment, useParams } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import { newPhrase } from '@/security/keys/newPhrase';
import { CheckBox } from '@/ui/components/CheckBox';
import { Heading } from '@/ui/components/Heading';
import { RoundButton } from '@/ui/components/RoundButton';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { TextLink } from '@/ui/components/TextLink';
import { YieldingScene } from '@/ui/drawings/Scene';
import { isTermsAccepted, markAsTermsAccepted, markAsTermsNotAccepted } from './data/terms';

/** The terms, before a first wallet is made ("LegalCreate") or imported ("LegalImport"). */
export const LegalFragment = systemFragment(LegalScreen);

function LegalScreen() {
  const { width } = useWindowDimensions();
  const { top, bottom } = useSafeAreaInsets();
  const { navigate, replace, goBack } = useTypedNavigation();
  const { ledger } = useParams<'LegalCreate'>();
  const isCreate = useRoute().name === 'LegalCreate';
  const isFocused = useIsFocused();
  // Read once, when the screen opens. No answer yet counts as not accepted.
  const [isAccepted, setAccepted] = useState(() => isTermsAccepted() ?? false);
  const [isGoingOn, setGoingOn] = useState(false);
  // An import has no phrase to wait for, so it is ready from the start.
  const [isReady, setReady] = useState(!isCreate);

  // Only the end of the work matters here, so the words themselves are dropped: WalletCreate calls
  // newPhrase again to get them.
  useEffect(() => {
    // The next screen asks for the same words. The user reads meanwhile.
    if (isCreate) newPhrase().then(() => setReady(true));
  }, [isCreate]);

  // The focus matters when the user presses continue and opens the privacy policy or the terms
  // before the phrase is ready. The move then waits until they are back, instead of replacing a
  // screen that lies below another.
  useEffect(() => {
    if (!isGoingOn || !isFocused || !isReady) return;
    if (isCreate) replace('WalletCreate', { ledger });
    else replace('WalletImport');
  }, [isGoingOn, isFocused, isCreate, isReady, ledger, replace]);

  const accept = (accepted: boolean) => {
    setAccepted(accepted);
    if (accepted) markAsTermsAccepted();
    else {
      markAsTermsNotAccepted();
      // Calls off a move that still waits for the phrase. Otherwise the effect would go on as soon
      // as it is ready, although the tick has been taken back.
      setGoingOn(false);
    }
  };

  // Not every language ends it with a blank.
  const opening = `${t('legal.subtitle').trimEnd()} `;
  // JSX drops the line breaks between the two links, so the blanks around the word have to be part
  // of the string.
  const and = ` ${t('common.and')} `;
  return (
    <View style={[styles.screen, { paddingTop: top, paddingBottom: isIos ? 0 : bottom + 16 }]}>
      <ScreenHeader onBackPressed={goBack} style={styles.header} />
      <ScrollView contentContainerStyle={styles.content}>
        <Heading title={t(isCreate ? 'legal.create' : 'legal.title')} text={t('legal.createSubtitle')} />
        <YieldingScene name="backup" size={width - 32} />
      </ScrollView>
      <View style={styles.actions}>
        <CheckBox
          checked={isAccepted}
          onToggle={accept}
          text={
            <>
              {opening}
              <TextLink onPress={() => navigate('Privacy')}>{t('legal.privacyPolicy')}</TextLink>
              {and}
              <TextLink onPress={() => navigate('Terms')}>{t('legal.termsOfService')}</TextLink>
            </>
          }
        />
        <RoundButton
          title={t('common.continue')}
          disabled={!isAccepted}
          loading={isGoingOn}
          onPress={() => setGoingOn(true)}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  header: { paddingHorizontal: 16 },
  content: { flexGrow: 1, padding: 16, gap: 24 },
  actions: { paddingHorizontal: 16, paddingTop: 16, gap: 16 },
});

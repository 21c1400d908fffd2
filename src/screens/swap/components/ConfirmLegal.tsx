/*
 * Asks the user to accept a partner's terms before going on. Two boxes are kept apart: the first
 * unlocks the button, and the second decides whether to ask again next time. Nothing is stored
 * until the button is pressed. Then the choice is written first and the caller's `onConfirmed`
 * runs after it.
 */
import { Image } from 'expo-image';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { ScrollView, type ScrollViewInstance, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { after } from '@/core/calls/after';
import { t } from '@/i18n/t';
import { openWithInApp } from '@/navigation/links/openWithInApp';
import { isIos } from '@/platform/os';
import type { Picture } from '@/platform/picture';
import { CheckBox } from '@/ui/components/CheckBox';
import { RoundButton } from '@/ui/components/RoundButton';
import { TextLink } from '@/ui/components/TextLink';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { type ConsentKey, skipsConsent, storeConsent } from '../data/useConsent';

interface ConfirmLegalProps {
  /**
   * Called after the choice has been stored, so a caller that reads it again finds the new value.
   */
  onConfirmed: () => void;
  /**
   * Names the stored answer. Partners with different keys are asked separately.
   */
  skipKey: ConsentKey;
  title: string;
  description: string;
  /** Leads up to the two links. */
  termsAndPrivacy: string;
  /**
   * Without an address the link is still drawn, but pressing it does nothing. The same holds for
   * `privacyUrl`.
   */
  termsUrl?: string;
  privacyUrl?: string;
  dontShowTitle: string;
  icon?: Picture;
  /** Wins over `icon`. */
  iconSvg?: ReactNode;
}

/** The consent in front of a partner's service. Fills what its screen's header leaves. */
export function ConfirmLegal(props: ConfirmLegalProps) {
  const { onConfirmed, skipKey, title, description, termsUrl, privacyUrl, icon, iconSvg } = props;
  const theme = useTheme();
  // A device without a bottom inset reports 0, which falls through to 32. An inset of 34 is kept
  // as it is.
  const bottom = useSafeAreaInsets().bottom || 32;
  // Starts unticked even if an earlier choice was stored, so the terms are accepted anew whenever
  // this is shown.
  const [accepted, setAccepted] = useState(false);
  // The function form reads the storage once, on mounting, and not on each render.
  const [dontShowAgain, setDontShowAgain] = useState(() => skipsConsent(skipKey));
  const scroller = useRef<ScrollViewInstance>(null);
  // Flashes the scroll bar on iOS, 300 ms after mounting, as a hint that there may be more text
  // below. What `after` returns serves as the effect's cleanup, and the `?.` covers a list that is
  // no longer there.
  useEffect(() => (isIos ? after(300, () => scroller.current?.flashScrollIndicators()) : undefined), []);

  const confirm = () => {
    // False is stored too, so unticking the box takes back an earlier wish not to be asked.
    storeConsent(skipKey, dontShowAgain);
    onConfirmed();
  };
  const secondary = { color: theme.textSecondary };
  return (
    <View style={styles.fill}>
      <ScrollView ref={scroller} contentContainerStyle={styles.content}>
        <View style={styles.about}>
          {iconSvg ?? (icon ? <Image source={icon} alt="" style={styles.picture} /> : null)}
          <Text
            role="heading"
            aria-level={2}
            style={[Typography.semiBold24_30, styles.centred, { color: theme.textPrimary }]}
          >
            {title}
          </Text>
          <Text style={[Typography.regular13_18, styles.centred, secondary]}>{description}</Text>
        </View>
        <CheckBox
          checked={accepted}
          onToggle={setAccepted}
          text={
            <Text style={secondary}>
              {props.termsAndPrivacy}
              <TextLink onPress={() => termsUrl && openWithInApp(termsUrl)}>{t('legal.termsOfService')}</TextLink>
              {` ${t('common.and')} `}
              <TextLink onPress={() => privacyUrl && openWithInApp(privacyUrl)}>{t('legal.privacyPolicy')}</TextLink>
            </Text>
          }
        />
        <CheckBox
          checked={dontShowAgain}
          onToggle={setDontShowAgain}
          text={<Text style={secondary}>{props.dontShowTitle}</Text>}
          style={styles.second}
        />
      </ScrollView>
      <View style={[styles.bar, { marginBottom: bottom }]}>
        <RoundButton title={t('common.continue')} disabled={!accepted} onPress={confirm} />
      </View>
    </View>
  );
}

/**
 * The content and its upper part both grow: a short text is centred in the free height with the
 * boxes at the bottom, and a long one scrolls. The bar stands outside the scroller, so the button
 * stays in view.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  content: { flexGrow: 1, paddingHorizontal: 16, paddingBottom: 16 },
  about: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: 16, paddingVertical: 12 },
  picture: { width: 100, height: 100, borderRadius: 50 },
  centred: centredText,
  second: { marginTop: 16 },
  bar: { height: 64, justifyContent: 'flex-end', paddingHorizontal: 16 },
});

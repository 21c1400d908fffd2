/*
 * Covers the page with animated cards while a sign-in runs, and tells the user whether to wait or
 * to act. The loading note shows only while nobody has to act: it gives way when the passcode is
 * asked or a hardware wallet waits for approval. In the second case a prompt with a picture of the
 * device lies above the cards.
 */
import { Image } from 'expo-image';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n/t';
import { useIsPasscodeAsked } from '@/security/keys/KeysAuthProvider';
import { LoadingNote } from '@/ui/feedback/WaitNote';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import device from '../../../../../assets/devices/hardwareWallet.webp';
import { AnimatedCards } from '../../pages/components/AnimatedCards';
import { Cover } from '../../pages/components/Cover';

/** Lies over the landing while a wallet signs in. `confirming`: a hardware wallet is asking its owner. */
export function EnrolmentOverlay({ isShown, confirming }: { isShown: boolean; confirming: boolean }) {
  const theme = useTheme();
  const { top } = useSafeAreaInsets();
  // It is the user who is waited for.
  const isAsked = useIsPasscodeAsked() || confirming;
  return (
    <Cover isShown={isShown} fadeIn={300} fadeOut={300}>
      <View role="progressbar" aria-label={t('common.loading')} style={{ flex: 1, paddingTop: top }}>
        <AnimatedCards>{isShown && !isAsked ? <LoadingNote /> : null}</AnimatedCards>
      </View>
      {confirming ? (
        <View role="alert" style={[styles.pill, { top: top + 60, backgroundColor: theme.surfaceOnElevation }]}>
          <Image source={device} style={styles.device} alt="" />
          <Text style={[Typography.semiBold20_28, styles.text, { color: theme.textPrimary }]}>
            {t('products.nuvela.enroll.ledger.confirmTitle')}
          </Text>
        </View>
      ) : null}
    </Cover>
  );
}

/**
 * The pill is placed absolutely, so the padding doesn't move it and its `top` adds the inset
 * itself: an inset of 47 gives 107. With its width limited and its text allowed to shrink, a long
 * translation wraps beside the picture.
 */
const styles = StyleSheet.create({
  pill: {
    position: 'absolute',
    alignSelf: 'center',
    maxWidth: '94%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingVertical: 10,
    paddingLeft: 12,
    paddingRight: 20,
    borderRadius: 33,
  },
  device: { width: 46, height: 46 },
  text: { flexShrink: 1 },
});

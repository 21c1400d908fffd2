import { Image } from 'expo-image';
import { StyleSheet, Text, View } from 'react-native';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n/t';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import device from '../../../../../assets/devices/hardwareWallet.webp';
import { AnimatedCards } from '../../pages/components/AnimatedCards';

const fadeIn = FadeIn.duration(300);
const fadeOut = FadeOut.duration(300);

/** Lies over the landing while a wallet signs in. `confirming`: a hardware wallet is asking its owner. */
export function EnrolmentOverlay({ confirming }: { confirming: boolean }) {
  const theme = useTheme();
  const { top } = useSafeAreaInsets();
  return (
    <Animated.View
      role="progressbar"
      aria-label={t('common.loading')}
      entering={fadeIn}
      exiting={fadeOut}
      style={[styles.cover, { backgroundColor: theme.backgroundPrimary, paddingTop: top }]}
    >
      <AnimatedCards />
      {confirming ? (
        <View role="alert" style={[styles.pill, { top: top + 60, backgroundColor: theme.surfaceOnElevation }]}>
          <Image source={device} style={styles.device} alt="" />
          <Text style={[Typography.semiBold20_28, styles.text, { color: theme.textPrimary }]}>
            {t('products.nuvela.enroll.ledger.confirmTitle')}
          </Text>
        </View>
      ) : null}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  cover: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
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

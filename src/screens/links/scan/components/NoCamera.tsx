/*
 * Fills the scan screen when there is no camera picture to show. The isRefused flag picks the
 * heading and decides whether the button is there: while the request is pending there is only the
 * header's close control, and after a refusal the button leads to the settings. The component
 * keeps no state of its own, so its parent moves it from one case to the other.
 */
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n/t';
import { isIos } from '@/platform/os';
import { RoundButton } from '@/ui/components/RoundButton';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { YieldingScene } from '@/ui/drawings/Scene';
import { openSettings } from '@/ui/feedback/permissions';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/** While the user is asked for the camera, and after they have refused. */
export function NoCamera({ isRefused, onClose }: { isRefused: boolean; onClose: () => void }) {
  const theme = useTheme();
  // The drawing leaves 16 on each side, as much as the padding around it: a window 390 wide gives
  // a size of 358.
  const { width } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  return (
    <View style={[styles.screen, { paddingBottom: isIos ? 0 : bottom + 16 }]}>
      <SheetHeader onClosePressed={onClose} />
      <View style={styles.middle}>
        <YieldingScene name="camera" size={width - 32} />
        <Text role="heading" style={[Typography.semiBold24_30, styles.text, { color: theme.textPrimary }]}>
          {t(isRefused ? 'qr.noPermission' : 'qr.requestingPermission')}
        </Text>
      </View>
      {isRefused ? (
        <RoundButton title={t('qr.requestPermission')} onPress={openSettings} style={styles.button} />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  middle: { flex: 1, justifyContent: 'center', gap: 24, padding: 16 },
  text: centredText,
  button: { marginHorizontal: 16 },
});

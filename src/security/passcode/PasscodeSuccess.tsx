/*
 * Shows an animated check with a title under it, and calls back when the animation ends. The check
 * plays by itself from frame 36, and its finish is what calls `onSuccess`, so the caller moves on
 * without a timer of its own.
 */
import { StyleSheet, Text } from 'react-native';
import { SlideInRight, SlideOutLeft } from 'react-native-reanimated';
import { successCheck } from '@/ui/animations/successCheck';
import { LottieAnimView } from '@/ui/components/LottieAnimView';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { PassingView } from './PassingView';

interface PasscodeSuccessProps {
  title: string;
  /** Called once, when the check has run to its end. */
  onSuccess: () => void;
}

export function PasscodeSuccess({ title, onSuccess }: PasscodeSuccessProps) {
  const theme = useTheme();
  return (
    <PassingView entering={SlideInRight} exiting={SlideOutLeft} style={styles.middle}>
      <LottieAnimView
        source={successCheck}
        style={styles.check}
        autoPlay
        autoPlayIos
        startFrame={36}
        onFinish={onSuccess}
      />
      <Text style={[styles.title, { color: theme.textPrimary }]}>{title}</Text>
    </PassingView>
  );
}

/**
 * The title's bottom margin of 160 counts in the centring, so check and title sit 80 above the
 * true middle.
 */
const styles = StyleSheet.create({
  middle: { flexGrow: 1, alignItems: 'center', justifyContent: 'center' },
  check: { width: 192, height: 192 },
  title: { marginTop: 16, marginBottom: 160, fontSize: 17, fontWeight: '600', textAlign: 'center' },
});

import { StyleSheet, Text } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import { t } from '@/i18n/t';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/** Stands above a chat that isn't connected. */
export function ConnectionStrip({ isConnecting }: { isConnecting: boolean }) {
  const theme = useTheme();
  const backgroundColor = isConnecting ? theme.border : theme.accentRed;
  const color = isConnecting ? theme.textPrimary : theme.textUnchangeable;
  return (
    <Animated.View entering={FadeIn} role="status" style={[styles.strip, { backgroundColor }]}>
      <Text style={[Typography.medium13_18, { color }]}>
        {t(isConnecting ? 'aiChat.connecting' : 'aiChat.noConnection')}
      </Text>
    </Animated.View>
  );
}

const styles = StyleSheet.create({ strip: { alignItems: 'center', margin: 16, padding: 8, borderRadius: 12 } });

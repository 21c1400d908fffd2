/*
 * Shows one of two strips, chosen by `isConnecting`. While a connection is being made, a plain
 * strip says so and can't be pressed. Otherwise the whole red strip is a button that calls
 * `connect`. The component keeps no state, so the strip changes when the caller passes a new
 * `isConnecting`.
 */
import { StyleSheet, Text, View } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import { t } from '@/i18n/t';
import { Press } from '@/ui/components/Press';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

interface ConnectionStripProps {
  isConnecting: boolean;
  /** Tries again. */
  connect: () => void;
}

/** Stands above a chat that isn't connected. */
export function ConnectionStrip({ isConnecting, connect }: ConnectionStripProps) {
  const theme = useTheme();
  // Both strips share this style. The red one adds the underline in a nested array, which React
  // Native flattens.
  const text = [Typography.medium13_18, { color: isConnecting ? theme.textPrimary : theme.textUnchangeable }];
  return (
    <Animated.View entering={FadeIn} role="status" style={styles.place}>
      {isConnecting ? (
        <View style={[styles.strip, { backgroundColor: theme.border }]}>
          <Text style={text}>{t('aiChat.connecting')}</Text>
        </View>
      ) : (
        <Press role="button" onPress={connect} style={[styles.strip, { backgroundColor: theme.accentRed }]}>
          <Text style={text}>{t('aiChat.noConnection')}</Text>
          <Text style={[text, styles.action]}>{t('aiChat.reconnect')}</Text>
        </Press>
      )}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  place: { margin: 16 },
  strip: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'center',
    columnGap: 8,
    padding: 8,
    borderRadius: 12,
  },
  action: { textDecorationLine: 'underline' },
});

import { memo } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Icon } from '../icons/Icon';
import { useTheme } from '../theme/ThemeProvider';
import { Spinner } from './Spinner';

interface LoadingIndicatorProps {
  /** The platform's spinner in place of the large drawing. */
  simple?: boolean;
  color?: string;
  style?: StyleProp<ViewStyle>;
}

export const LoadingIndicator = memo(function LoadingIndicator({ simple, color, style }: LoadingIndicatorProps) {
  const theme = useTheme();
  if (simple) return <Spinner color={color ?? theme.accent} style={style} />;
  return (
    <View style={style}>
      <View style={styles.drawing}>
        <Icon name="sandClock" size={84} color={theme.accent} />
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  drawing: { width: 140, height: 140, alignItems: 'center', justifyContent: 'center' },
});

import { StyleSheet, View } from 'react-native';
import { useTheme } from '../theme/ThemeProvider';

/** A bar in place of an amount that hasn't been read, in a line of the height that its text would have. */
export function UnreadAmount({ width = 80, lineHeight = 24 }: { width?: number; lineHeight?: number }) {
  const theme = useTheme();
  const height = Math.round(lineHeight * 0.6);
  return (
    <View testID="unread amount" style={[styles.line, { height: lineHeight }]}>
      <View style={{ width, height, borderRadius: height / 2, backgroundColor: theme.divider }} />
    </View>
  );
}

const styles = StyleSheet.create({ line: { justifyContent: 'center' } });

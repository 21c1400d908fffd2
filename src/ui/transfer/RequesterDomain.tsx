import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '../icons/Icon';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';

/** Stands wherever an app or a page asks for something: it chooses its own name and picture. */
export function RequesterDomain({ domain }: { domain: string }) {
  const { textSecondary: color } = useTheme();
  return (
    <View style={styles.line}>
      <Icon name="browser" size={16} color={color} />
      <Text style={[Typography.regular15_20, styles.text, { color }]}>{domain}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  line: { maxWidth: '100%', flexDirection: 'row', alignItems: 'center', gap: 4 },
  text: { flexShrink: 1 },
});

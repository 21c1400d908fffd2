/*
 * Lists the colours of the current theme, each as a patch with its name and value. The names come
 * from the theme object itself, so the grid follows the palette and changes with the theme.
 */
import { StyleSheet, Text, View } from 'react-native';
import type { ThemeColor } from '@/ui/theme/palettes';
import { useTheme } from '@/ui/theme/ThemeProvider';

export function Colours() {
  // Takes style out because the loop below treats every remaining key as a colour.
  const { style, ...colours } = useTheme();
  return (
    <View style={styles.grid}>
      {(Object.keys(colours) as ThemeColor[]).map((name) => (
        <View key={name} style={styles.colour}>
          <View style={[styles.patch, { backgroundColor: colours[name], borderColor: colours.divider }]} />
          <Text style={[styles.name, { color: colours.textPrimary }]}>{name}</Text>
          <Text style={[styles.name, { color: colours.textSecondary }]}>{colours[name]}</Text>
        </View>
      ))}
    </View>
  );
}

/**
 * Three columns of 111 with two gaps of 12 need a width of 357.
 */
const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: 12 },
  colour: { width: 111, gap: 2 },
  patch: { height: 44, borderRadius: 12, borderWidth: 1 },
  name: { fontSize: 10 },
});

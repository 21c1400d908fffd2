import { StyleSheet, View } from 'react-native';
import { Icon } from '../icons/Icon';
import { useTheme } from '../theme/ThemeProvider';

/** The tick of the chosen row. The row around it is what gets pressed, and what says that it is chosen. */
export function SelectionMark({ selected }: { selected: boolean }) {
  const theme = useTheme();
  return (
    <View style={[styles.circle, { backgroundColor: selected ? theme.accent : theme.divider }]}>
      {selected ? <Icon name="check" size={16} color={theme.white} /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  circle: { width: 24, height: 24, borderRadius: 12, alignItems: 'center', justifyContent: 'center' },
});

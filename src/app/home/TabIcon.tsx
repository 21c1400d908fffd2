import { StyleSheet, View } from 'react-native';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/paths';
import { useTheme } from '@/ui/theme/ThemeProvider';

interface TabIconProps {
  name: IconName;
  focused: boolean;
  /** Something waits behind this tab. */
  hasBadge: boolean;
}

export function TabIcon({ name, focused, hasBadge }: TabIconProps) {
  const theme = useTheme();
  return (
    <View>
      <Icon name={name} color={focused ? theme.accent : theme.iconPrimary} />
      {hasBadge && (
        <View style={[styles.badge, { backgroundColor: theme.accentRed, borderColor: theme.surfaceOnBg }]} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  badge: { position: 'absolute', top: -1, right: -2, width: 10, height: 10, borderRadius: 5, borderWidth: 1.5 },
});

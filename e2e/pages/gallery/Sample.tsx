import type { ReactNode } from 'react';
import { type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

interface SampleProps {
  name: string;
  /** Side by side instead of one under the other. */
  row?: boolean;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** A component, or one of its states, under its name. */
export function Sample({ name, row, style, children }: SampleProps) {
  const theme = useTheme();
  const inRow: ViewStyle = { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' };
  return (
    <View style={{ gap: 8 }}>
      <Text style={[Typography.medium13_18, { color: theme.textSecondary }]}>{name}</Text>
      <View style={[{ gap: 12 }, row && inRow, style]}>{children}</View>
    </View>
  );
}

import type { StyleProp, TextStyle } from 'react-native';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';
import { PerfText } from './PerfText';

/** A domain in one line of small print. A long one loses its beginning: its end says whose it is. */
export function DomainText({ domain, style }: { domain: string; style?: StyleProp<TextStyle> }) {
  const theme = useTheme();
  return (
    <PerfText
      numberOfLines={1}
      ellipsizeMode="head"
      style={[Typography.regular13_18, { color: theme.textSecondary }, style]}
    >
      {domain}
    </PerfText>
  );
}

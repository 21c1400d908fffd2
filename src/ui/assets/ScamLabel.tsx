import { type StyleProp, Text, type TextStyle } from 'react-native';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';

/** Stands by the name of a token that imitates a well-known one. */
export const ScamLabel = ({ style }: { style?: StyleProp<TextStyle> }) => (
  <Text style={[Typography.regular15_20, { color: useTheme().accentRed }, style]}>SCAM</Text>
);

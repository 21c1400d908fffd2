import { StyleSheet, View, type ViewProps } from 'react-native';
import { useTheme } from '../theme/ThemeProvider';

interface CardProps extends ViewProps {
  /** Rows and fields bring their own padding. */
  holdsRows?: boolean;
}

export function Card({ holdsRows, style, ...props }: CardProps) {
  const backgroundColor = useTheme().surfaceOnElevation;
  return <View style={[styles.card, !holdsRows && styles.padded, { backgroundColor }, style]} {...props} />;
}

/** For a text field that fills a card, or a row of it: all of that takes a tap, and the ring of its focus goes around it. */
export const fieldInCard = { padding: 20, borderRadius: 20, outlineOffset: -2 };

const styles = StyleSheet.create({
  card: { borderRadius: 20 },
  padded: { padding: 20 },
});

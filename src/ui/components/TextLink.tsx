/*
 * Renders coloured text that calls `onPress`, and in a browser binds the same handler to the Enter
 * key.
 */
import type { ReactNode } from 'react';
import { type KeyDownEvent, type StyleProp, Text, type TextStyle } from 'react-native';
import { isWeb } from '@/platform/os';
import { useTheme } from '../theme/ThemeProvider';

interface TextLinkProps {
  onPress: () => void;
  style?: StyleProp<TextStyle>;
  children: ReactNode;
}

/** A link inside a text. */
export function TextLink({ onPress, style, children }: TextLinkProps) {
  const theme = useTheme();
  // A caller's `style` comes last and may replace the accent. On phones the spread value is
  // `false`, which adds no props.
  return (
    <Text role="link" onPress={onPress} style={[{ color: theme.accent }, style]} {...(isWeb && enterKey(onPress))}>
      {children}
    </Text>
  );
}

const enterKey = (press: () => void) => ({
  onKeyDown: (event: KeyDownEvent) => {
    if (event.nativeEvent.key === 'Enter') press();
  },
});

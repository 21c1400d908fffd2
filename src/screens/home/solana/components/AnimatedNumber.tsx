/*
 * Draws a number as a row of separate places, where each digit is a window onto a tall column of 0
 * to 9 that slides to the right line. The number first becomes a text, then each character becomes
 * a Digit or a Separator. Screen readers get the whole text as one label on the row.
 */
import { StyleSheet, Text, type TextStyle, View } from 'react-native';
import Animated, { FadeIn, useAnimatedStyle, withSpring } from 'react-native-reanimated';
import { addSpaceSeparators } from '@/ui/format/digits';

/**
 * Size and line height are required because widths and offsets are computed from them.
 */
type Type = TextStyle & { fontSize: number; lineHeight: number };

interface AnimatedNumberProps {
  /** Not below 0. */
  number: number;
  /** The most that are shown. */
  decimalPlaces: number;
  typography: Type;
  color: string;
}

const FADE_IN_MS = 800;
/**
 * Each digit stands on the line of its own value, which Digit relies on to compute its offset.
 */
const COLUMN = [...'0123456789'].join('\n');
/** As shares of the font's size. */
const widths: Record<string, number> = { ' ': 0.3, ',': 0.3, '.': 0.3, digit: 0.6 };

/**
 * Rounds, then drops trailing zeros: 12.5 with four places goes from '12.5000' to '12.5', and 12
 * becomes '12'. The dot is put in even without a fraction, so 100 with no places becomes '100.'
 * and loses only the dot, not its zeros.
 */
function numberText(number: number, decimalPlaces: number): string {
  const [whole = '', fraction = ''] = number.toFixed(decimalPlaces).split('.');
  return addSpaceSeparators(`${whole}.${fraction}`.replace(/\.?0*$/, ''));
}

/** A number whose digits roll to their next value. */
export function AnimatedNumber({ number, decimalPlaces, typography, color }: AnimatedNumberProps) {
  const text = numberText(number, decimalPlaces);
  return (
    <View accessible role="img" aria-label={text} style={styles.row}>
      {[...text].map((symbol, position) => {
        // When a place changes between digit and separator, the other component mounts anew, so a
        // new digit fades in and doesn't roll.
        const Place = /\d/.test(symbol) ? Digit : Separator;
        // biome-ignore lint/suspicious/noArrayIndexKey: a window stays in its place while the digits pass
        return <Place key={position} symbol={symbol} typography={typography} color={color} />;
      })}
    </View>
  );
}

interface PlaceProps extends Pick<AnimatedNumberProps, 'typography' | 'color'> {
  symbol: string;
}

/**
 * The width comes from `widths`, which knows only space, comma and dot. A minus sign would have
 * none.
 */
const Separator = ({ symbol, typography, color }: PlaceProps) => (
  <Text style={[typography, styles.symbol, { color, width: typography.fontSize * widths[symbol]! }]}>{symbol}</Text>
);

function Digit({ symbol, typography, color }: PlaceProps) {
  const { fontSize, lineHeight } = typography;
  // Moves the column up by whole lines: 7 at a line height of 38 gives -266.
  const offset = -Number(symbol) * lineHeight;
  // The offset is the dependency, so a place springs only when its digit changes.
  const rolled = useAnimatedStyle(() => ({ transform: [{ translateY: withSpring(offset, { mass: 1.2 }) }] }), [offset]);
  return (
    <Animated.View
      entering={FadeIn.duration(FADE_IN_MS)}
      style={[styles.window, { width: fontSize * widths.digit!, height: lineHeight }]}
    >
      <Animated.Text style={[typography, styles.symbol, styles.column, { color, height: 10 * lineHeight }, rolled]}>
        {COLUMN}
      </Animated.Text>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  window: { overflow: 'hidden' },
  // Wider than its window, so that no digit is wrapped or cut short.
  column: { position: 'absolute', left: -8, right: -8 },
  symbol: { textAlign: 'center', userSelect: 'none' },
});

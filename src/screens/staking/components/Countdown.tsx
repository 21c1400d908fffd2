import { type StyleProp, StyleSheet, Text, type TextStyle } from 'react-native';
import { useCountdown } from '@/ui/components/useCountdown';
import { countdownText } from '../data/countdown';

interface CountdownProps {
  /** Unix seconds. */
  until: number;
  hidePrefix?: boolean;
  /** Nobody sees it, so it rests. */
  isCovered?: boolean;
  style?: StyleProp<TextStyle>;
}

/** Ticks by itself, so that a second draws nothing else. Inside another text it takes that text's colour and size. */
export function Countdown({ until, hidePrefix, isCovered, style }: CountdownProps) {
  return (
    <Text role="timer" style={[styles.digits, style]}>
      {countdownText(useCountdown(until, isCovered), hidePrefix)}
    </Text>
  );
}

const styles = StyleSheet.create({ digits: { fontVariant: ['tabular-nums'] } });

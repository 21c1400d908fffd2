import { type StyleProp, Text, type TextStyle } from 'react-native';
import { isolateSuffix } from './isolate';
import { type ValueTextParams, valueText } from './valueText';

interface ValueComponentProps extends ValueTextParams {
  /** Follows the amount directly: begin it with a blank. A stranger's symbol goes here, never beside the run. */
  suffix?: string;
  fontStyle?: StyleProp<TextStyle>;
  /** Of the fraction and its separator. */
  centFontStyle?: StyleProp<TextStyle>;
}

/** An amount as a run of text. Inside another text it takes that text's colour and size. */
export function ValueComponent({ suffix, fontStyle, centFontStyle, ...amount }: ValueComponentProps) {
  const [whole, fraction] = valueText(amount);
  const [number, after] = isolateSuffix(whole, suffix);
  return (
    <Text style={fontStyle}>
      {number}
      {fraction && <Text style={centFontStyle}>{fraction}</Text>}
      {after}
    </Text>
  );
}

/*
 * Draws two pictures of one size with a dotted line between them, in a row hidden from screen
 * readers. The line starts in a colour taken from the app's picture and ends in a fixed one.
 */
import { useId } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Defs, Line, LinearGradient, Stop } from 'react-native-svg';
import type { ImageColors } from '@/platform/imageColors';
import { WImage } from '@/ui/components/WImage';
import walletPicture from '../../../../assets/appIcon.png';
import { useImageColors } from '../data/useImageColors';

const picture = { width: 72, height: 72, borderRadius: 18 };
/**
 * The width of the drawing and the end of the gradient. Dashes of 0.1 with round caps look like
 * dots, one every 12 units: from 12 to 61 that makes five, at 12, 24, 36, 48 and 60.
 */
const LINE = 72;
/** Too pale for a line. */
const paper = ['#FFFFFF', '#E4E6EA'];

/**
 * The fixed colour stands in until the picture's colours are there. `paper` is written in
 * capitals, hence the conversion: "#ffffff" matches too and gives way to the second colour.
 */
function accentOf(colors: ImageColors | null): string {
  if (!colors) return '#3CADF5';
  return paper.includes(colors.main.toUpperCase()) ? colors.second : colors.main;
}

/** The app and the wallet, joined by dots that go from the colour of the one to the colour of the other. */
export function ConnectPictures({ src, blurhash }: { src?: string; blurhash?: string }) {
  // The line finds its gradient by id, so two instances must not share one.
  const id = useId();
  const accent = accentOf(useImageColors(src));
  return (
    <View style={styles.row} aria-hidden>
      <WImage src={src} blurhash={blurhash} {...picture} />
      <Svg width={LINE} height={8}>
        <Defs>
          <LinearGradient id={id} gradientUnits="userSpaceOnUse" x1={0} y1={0} x2={LINE} y2={0}>
            <Stop offset="0" stopColor={accent} />
            <Stop offset="1" stopColor="#6E49FD" />
          </LinearGradient>
        </Defs>
        <Line
          x1={12}
          x2={LINE - 11}
          y1={4}
          y2={4}
          stroke={`url(#${id})`}
          strokeWidth={6}
          strokeLinecap="round"
          strokeDasharray="0.1 11.9"
        />
      </Svg>
      <WImage requireSource={walletPicture} {...picture} />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
});

/*
 * Draws a text as a QR code in SVG, with a logo over the middle. The text is encoded in an effect
 * after the render; until then, or if it can't be encoded, a faint placeholder of the same size
 * stands in. `layoutOf` turns the matrix and the size into measures, from which the canvas draws
 * the dots and the finders as two paths, because they need different fill rules.
 */
import { Image } from 'expo-image';
import { memo, useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { LinearTransition } from 'react-native-reanimated';
import Svg, { Path } from 'react-native-svg';
import { WImage } from '@/ui/components/WImage';
import { chains } from '@/ui/logos/coins';
import { createQRMatrix, QRMatrix } from '../data/qrMatrix';
import { addCornerFinderPatterns, dotsPath, LOGO_SIZE, layoutOf, type QRLayout } from '../data/qrPaths';

interface QRCodeProps {
  data: string;
  size: number;
  /** Whose logo stands in the middle when there is no `icon`. */
  type: 'ton' | 'solana';
  icon?: string | null;
  color?: string;
}

/** A code in the app's own style. It needs a light ground, and a margin of it. */
export const QRCode = memo(function QRCode({ data, size, type, icon, color = 'black' }: QRCodeProps) {
  // The text is kept beside its matrix to tell which text the matrix belongs to.
  const [encoded, setEncoded] = useState<{ data: string; matrix: QRMatrix | null }>();
  useEffect(() => setEncoded({ data, matrix: generateQRMatrix(data) }), [data]);
  // After a change of `data` the state still holds the former matrix for one render. It is dropped
  // here, so the code of an old address isn't shown for a new one.
  const matrix = encoded?.data === data ? encoded.matrix : null;

  return (
    <Animated.View layout={resizing} style={[styles.box, { width: size, height: size }]} aria-hidden>
      <Animated.View style={[StyleSheet.absoluteFill, fading, { opacity: matrix ? 1 : 0.1 }]}>
        <QRCodeCanvas {...layoutOf(matrix ?? placeholder, size)} size={size} color={color} />
      </Animated.View>
      {icon ? (
        <WImage src={icon} width={LOGO_SIZE} height={LOGO_SIZE} borderRadius={LOGO_SIZE / 2} />
      ) : (
        <Image source={chains[type]} alt="" style={styles.logo} />
      )}
    </Animated.View>
  );
});

/**
 * Null covers a text that is empty or too long. The placeholder then stays, at an opacity of 0.1.
 */
function generateQRMatrix(data: string): QRMatrix | null {
  try {
    return createQRMatrix(data, 'medium');
  } catch {
    return null;
  }
}

/**
 * `layoutOf` makes a new object in each render, so its fields are spread into separate props. The
 * shallow comparison of `memo` then sees equal values, and the long paths aren't built again.
 */
const QRCodeCanvas = memo(function QRCodeCanvas({
  size,
  color,
  ...layout
}: QRLayout & { size: number; color: string }) {
  return (
    <Svg width={size} height={size}>
      <Path d={dotsPath(layout)} fill={color} fillRule="nonzero" />
      <Path d={addCornerFinderPatterns(layout)} fill={color} fillRule="evenodd" />
    </Svg>
  );
});

/** Looks like a code, and says nothing. */
const placeholder = new QRMatrix(Array.from({ length: 21 * 21 }, (_, index) => index ** 3 % 23 < 10));
const fading = { transitionProperty: 'opacity', transitionDuration: 200 } as const;
const resizing = LinearTransition.duration(300);

const styles = StyleSheet.create({
  box: { alignItems: 'center', justifyContent: 'center', borderRadius: 20 },
  logo: { width: LOGO_SIZE, height: LOGO_SIZE, borderRadius: LOGO_SIZE / 2 },
});

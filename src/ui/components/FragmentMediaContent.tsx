/*
 * Stacks an animation, a picture, a title, a text and further children in one centred column. Each
 * part is drawn only when it is given. The square for the media follows the window's height, so a
 * low window leaves more of its room to the words.
 */
import { Image } from 'expo-image';
import { memo, type ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, useWindowDimensions, View, type ViewStyle } from 'react-native';
import type { Picture } from '@/platform/picture';
import type { LottieAnimation } from '../animations/LottieAnimation';
import { centredText } from '../theme/centredText';
import { useTheme } from '../theme/ThemeProvider';
import { LottieAnimView } from './LottieAnimView';

interface FragmentMediaContentProps {
  /**
   * With an image as well, both are drawn, this one on top.
   */
  animation?: LottieAnimation;
  /**
   * Drawn at its own size, not scaled to the square.
   */
  image?: Picture;
  title?: string;
  text?: string;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** A picture over a title and a text, for a screen that has one thing to say. */
export const FragmentMediaContent = memo(function FragmentMediaContent(props: FragmentMediaContentProps) {
  const { animation, image, title, text, style, children } = props;
  const theme = useTheme();
  const { height } = useWindowDimensions();
  // 15% of the window's height, at most 140: a window 800 high gives 120, and from about 934 on
  // the cap holds.
  const side = Math.min(140, height * 0.15);
  const box = [styles.media, { width: side, height: side }];

  return (
    <View style={[styles.column, style]}>
      {animation ? <LottieAnimView source={animation} style={box} autoPlay loop /> : null}
      {image ? (
        <View style={box}>
          <Image source={image} contentFit="none" style={StyleSheet.absoluteFill} />
        </View>
      ) : null}
      {title ? (
        <Text role="heading" aria-level={2} style={[styles.title, { color: theme.textPrimary }]}>
          {title}
        </Text>
      ) : null}
      {text ? <Text style={[styles.text, { color: theme.textThird }]}>{text}</Text> : null}
      {children}
    </View>
  );
});

const styles = StyleSheet.create({
  column: { alignItems: 'center', justifyContent: 'center', paddingHorizontal: 25 },
  media: { marginBottom: 8, alignItems: 'center', justifyContent: 'center' },
  title: { marginTop: 26, fontSize: 30, fontWeight: '700', ...centredText },
  text: { marginTop: 14, flexShrink: 1, fontSize: 14, ...centredText },
});

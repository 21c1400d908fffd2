/*
 * Shows pages side by side under a row of bars, and turns them by itself. The scroll position
 * alone decides which page is current: the timer merely scrolls, `follow` turns the offset into a
 * page number, and that number colours the bars and starts the timer anew for the page after it. A
 * swipe by hand takes the same way, so the page it reaches gets a full pause as well.
 */
import { useEffect, useRef, useState } from 'react';
import {
  type ScrollEvent,
  ScrollView,
  type ScrollViewInstance,
  type StyleProp,
  StyleSheet,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native';
import { useReducedMotion } from 'react-native-reanimated';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Slide, type SlideProps } from './Slide';

const PAUSE_MS = 3500;

/** What speaks for the app, one page after the other. */
export function WelcomeSlider({ style }: { style?: StyleProp<ViewStyle> }) {
  const theme = useTheme();
  const { width } = useWindowDimensions();
  const { isTestnet } = useNetwork();
  const isCalm = useReducedMotion();
  const pager = useRef<ScrollViewInstance>(null);
  const [current, setCurrent] = useState(0);
  const slides = slidesOf(isTestnet);
  // The effect depends on the number of pages, not on `slides`: that array is new on each render
  // and would restart the timer each time.
  const { length } = slides;

  useEffect(() => {
    // Wraps around: with three pages, page 2 is followed by (2 + 1) % 3 = 0.
    const next = (current + 1) % length;
    // A page that was scrolled while another screen covered it stayed where it was, so this goes on asking.
    const timer = setInterval(() => pager.current?.scrollTo({ x: next * width, animated: !isCalm }), PAUSE_MS);
    return () => clearInterval(timer);
  }, [current, length, width, isCalm]);

  // Rounds up, so a bar changes as soon as its page comes into view from the right. With a width
  // of 400, an offset of 400.3 gives 0.99 and still means page 1, while 410 gives 1.015 and
  // already means page 2.
  const follow = ({ nativeEvent }: ScrollEvent) => {
    // The offset of a page that stands still can be off by a part of a pixel.
    const page = Math.ceil(nativeEvent.contentOffset.x / width - 0.01);
    // Keeps the number on a page that exists, whatever offset the platform reports.
    setCurrent(Math.max(0, Math.min(page, length - 1)));
  };

  return (
    <View style={[styles.fill, style]}>
      <View style={styles.bars} aria-hidden>
        {slides.map(({ title }, index) => (
          <View
            key={title}
            style={[styles.bar, { backgroundColor: index === current ? theme.textPrimary : theme.border }]}
          />
        ))}
      </View>
      <ScrollView bounces={false} showsVerticalScrollIndicator={false} contentContainerStyle={styles.pages}>
        <ScrollView
          ref={pager}
          horizontal
          pagingEnabled
          bounces={false}
          overScrollMode="never"
          showsHorizontalScrollIndicator={false}
          scrollEventThrottle={32}
          onScroll={follow}
        >
          {slides.map((slide) => (
            <View key={slide.title} style={{ width, flexGrow: 1 }}>
              <Slide {...slide} />
            </View>
          ))}
        </ScrollView>
      </ScrollView>
    </View>
  );
}

/**
 * The sandbox gets three pages, the main network the first and the third. The titles serve as keys
 * of bars and pages, so they have to differ.
 */
function slidesOf(isTestnet: boolean): SlideProps[] {
  const upperNote = t(isTestnet ? 'welcome.sloganDev' : 'welcome.slogan');
  const slide = (number: 1 | 2 | 3, illustration: SlideProps['illustration']) => ({
    upperNote,
    title: t(`welcome.slide_${number}.title`),
    subtitle: t(`welcome.slide_${number}.subtitle`),
    illustration,
  });
  // Cards can be ordered in the sandbox alone.
  return [slide(1, 'protected'), ...(isTestnet ? [slide(2, 'card')] : []), slide(3, 'fast')];
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  bars: { height: 44, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8 },
  bar: { width: 32, height: 4, borderRadius: 2 },
  pages: { flexGrow: 1 },
});

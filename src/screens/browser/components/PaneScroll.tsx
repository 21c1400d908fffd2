import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTabBarOverlap } from '@/navigation/tabBar';
import { collapsedShifts } from '../data/headerShifts';

export interface PaneProps {
  /** Hears the pane's vertical offset. */
  onScroll: (offset: number) => void;
}

interface PaneScrollProps extends PaneProps {
  /** Blank space below the content, beyond what keeps it clear of the tab bar. */
  spaceBelow?: number;
  /** Of the content. */
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** What scrolls in a pane. Panes reach below the tab's end by as much as the header can give way. */
export function PaneScroll({ onScroll, spaceBelow = 16, style, children }: PaneScrollProps) {
  const { top } = useSafeAreaInsets();
  const paddingBottom = spaceBelow + useTabBarOverlap() + collapsedShifts(top).row;
  return (
    <Animated.ScrollView
      entering={FadeIn}
      exiting={FadeOut}
      scrollEventThrottle={16}
      onScroll={({ nativeEvent }) => onScroll(nativeEvent.contentOffset.y)}
      showsVerticalScrollIndicator={false}
      contentContainerStyle={[styles.content, { paddingBottom }, style]}
    >
      {children}
    </Animated.ScrollView>
  );
}

const styles = StyleSheet.create({ content: { paddingTop: 8 } });

import { useEffect, useEffectEvent } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTabBarOverlap } from '@/navigation/tabBar';
import { YieldingScene } from '@/ui/drawings/Scene';
import { Loading } from '@/ui/feedback/Loading';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { collapsedShifts } from '../data/headerShifts';
import type { PaneProps } from './PaneScroll';

interface EmptyPaneProps extends PaneProps {
  scene: 'extensions' | 'connections';
  /** Null while nobody knows whether there are rows. */
  text: string | null;
}

/** A pane without rows. On a small phone the picture yields to the text. */
export function EmptyPane({ scene, text, onScroll }: EmptyPaneProps) {
  const theme = useTheme();
  const { width } = useWindowDimensions();
  const { top } = useSafeAreaInsets();
  const paddingBottom = 32 + useTabBarOverlap() + collapsedShifts(top).row;
  // The last row may have gone while the header had given way.
  const reportTop = useEffectEvent(() => onScroll(0));
  useEffect(() => reportTop(), []);
  return (
    <View style={[styles.pane, { paddingBottom }]}>
      <YieldingScene name={scene} size={width - 32} />
      {text === null ? (
        <Loading />
      ) : (
        <Text
          role="heading"
          aria-level={2}
          style={[Typography.semiBold32_38, styles.text, { color: theme.textPrimary }]}
        >
          {text}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  pane: { flex: 1, justifyContent: 'center', paddingHorizontal: 16, gap: 16 },
  text: centredText,
});

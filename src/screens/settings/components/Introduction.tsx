import { StyleSheet, Text, View } from 'react-native';
import { Scene } from '@/ui/drawings/Scene';
import type { SceneName } from '@/ui/drawings/scenes';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

interface IntroductionProps {
  scene?: SceneName;
  /** The scene's width; the width of the screen's content when absent. */
  sceneSize?: number;
  title: string;
  text: string;
  /** 1 where the screen has no other title. */
  level?: 1 | 2;
}

/** Says in large letters what a screen is about, or why its list is empty. */
export function Introduction({ scene, sceneSize, title, text, level = 2 }: IntroductionProps) {
  const theme = useTheme();
  return (
    <View style={styles.box}>
      {scene ? <Scene name={scene} size={sceneSize} /> : null}
      <Text
        role="heading"
        aria-level={level}
        style={[Typography.semiBold32_38, styles.centred, { color: theme.textPrimary }]}
      >
        {title}
      </Text>
      <Text style={[Typography.regular17_24, styles.centred, { color: theme.textSecondary }]}>{text}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  box: { alignItems: 'center', gap: 12, paddingBottom: 8 },
  centred: centredText,
});

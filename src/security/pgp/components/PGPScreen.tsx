/*
 * Lays out a screen of the PGP flow: a header that goes back, then a scrolling column with the
 * purpose on top and the caller's sections below it. PGPScreen owns the scrolling and the safe
 * area, so callers pass only content. Section and PGPScreen share Note for their explaining text.
 */
import { type ReactNode, useEffect, useRef } from 'react';
import { ScrollView, type ScrollViewInstance, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

interface PGPScreenProps {
  title: string;
  purpose: string;
  /** Whether there is something at the end that the user waits for. */
  hasResult: boolean;
  children: ReactNode;
}

export function PGPScreen({ title, purpose, hasResult, children }: PGPScreenProps) {
  const theme = useTheme();
  // The top inset pads the whole screen, the bottom one only the scrolled content: an inset of 34
  // leaves 34 + 32 = 66 below the last child.
  const { top, bottom } = useSafeAreaInsets();
  const { goBack } = useTypedNavigation();
  const scroll = useRef<ScrollViewInstance>(null);
  // Runs after the commit that turned hasResult true, when the result is already among the
  // children. A result that replaces another while the flag stays true doesn't scroll again.
  useEffect(() => {
    if (hasResult) scroll.current?.scrollToEnd();
  }, [hasResult]);
  return (
    <View style={[styles.screen, { paddingTop: top, backgroundColor: theme.backgroundPrimary }]}>
      <ScreenHeader title={title} onBackPressed={goBack} style={styles.header} />
      <ScrollView
        ref={scroll}
        keyboardShouldPersistTaps="handled"
        automaticallyAdjustKeyboardInsets
        contentContainerStyle={[styles.content, { paddingBottom: bottom + 32 }]}
      >
        <Note text={purpose} />
        {children}
      </ScrollView>
    </View>
  );
}

/** One step of the way, under its name. */
export function Section({ title, note, children }: { title: string; note?: string; children: ReactNode }) {
  const theme = useTheme();
  return (
    <View style={styles.section}>
      <Text role="heading" aria-level={2} style={[Typography.semiBold17_24, { color: theme.textPrimary }]}>
        {title}
      </Text>
      {note ? <Note text={note} /> : null}
      {children}
    </View>
  );
}

function Note({ text }: { text: string }) {
  const theme = useTheme();
  return <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>{text}</Text>;
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  header: { paddingHorizontal: 16 },
  content: { padding: 16, gap: 24 },
  section: { gap: 12 },
});

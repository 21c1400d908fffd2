/*
 * Frames a developer screen with a header that goes back and a content area below it.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { Content } from '@/ui/components/SettingsScreen';

/** The frame of the developer tools, which are pushed and fill the display on both platforms. */
export function ToolsScreen({ title, children }: { title: string; children: ReactNode }) {
  // The top inset pads the fixed frame, the bottom one the content, so rows can pass under the
  // lower edge yet the last still clears it. A bottom inset of 34 gives a padding of 50.
  const { top, bottom } = useSafeAreaInsets();
  const { goBack } = useTypedNavigation();
  return (
    <View style={[styles.screen, { paddingTop: top }]}>
      <ScreenHeader title={title} onBackPressed={goBack} style={styles.header} />
      <Content contentContainerStyle={{ paddingBottom: 16 + bottom }}>{children}</Content>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  header: { paddingHorizontal: 16 },
});

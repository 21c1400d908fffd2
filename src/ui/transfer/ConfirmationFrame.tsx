import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isIos } from '@/platform/os';

/** Groups that scroll, over a button that stays. */
export function ConfirmationFrame({ children, button }: { children: ReactNode; button?: ReactNode }) {
  const { bottom } = useSafeAreaInsets();
  return (
    <View style={styles.fill}>
      <ScrollView style={styles.fill} contentContainerStyle={styles.groups}>
        {children}
      </ScrollView>
      {/* The sheet of iOS keeps its own distance. */}
      {button ? <View style={[styles.button, { paddingBottom: isIos ? 0 : bottom + 16 }]}>{button}</View> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  groups: { padding: 16, gap: 16 },
  button: { paddingHorizontal: 16, paddingTop: 8 },
});

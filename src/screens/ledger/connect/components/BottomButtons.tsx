/*
 * Stacks its children at the foot of a screen and keeps them clear of the bottom edge. Off iOS an
 * inset of 24 gives a padding of 24 + 16 = 40.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isIos } from '@/platform/os';

export function BottomButtons({ children }: { children: ReactNode }) {
  const { bottom } = useSafeAreaInsets();
  // The sheet of iOS keeps its own distance.
  return <View style={[styles.column, { paddingBottom: isIos ? 0 : bottom + 16 }]}>{children}</View>;
}

const styles = StyleSheet.create({
  column: { gap: 16, paddingHorizontal: 16, paddingTop: 8 },
});

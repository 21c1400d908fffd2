import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { FadeInUp, FadeOutDown } from 'react-native-reanimated';

/** The place of a banner or a notice among home's blocks. It comes from above and leaves downward. */
export const OnHome = ({ children }: { children: ReactNode }) => (
  <Animated.View entering={FadeInUp} exiting={FadeOutDown} style={styles.place}>
    {children}
  </Animated.View>
);

const styles = StyleSheet.create({
  // 16 below what stands above it, where sections keep 24.
  place: { marginTop: -8, marginHorizontal: 16 },
});

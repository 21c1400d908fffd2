import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { FadeInUp } from 'react-native-reanimated';
import { Places } from './Places';

/** Banners or notices among home's blocks. Drawn without any too, so that the last one can leave. */
export const OnHome = ({ children }: { children: ReactNode }) => (
  <Places entering={FadeInUp} gap={16} style={styles.place}>
    {children}
  </Places>
);

const styles = StyleSheet.create({
  // 16 below what stands above it, where sections keep 24.
  place: { marginTop: -8, marginHorizontal: 16 },
});

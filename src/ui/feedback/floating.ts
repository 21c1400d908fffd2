import { StyleSheet } from 'react-native';
import type { Theme } from '../theme/palettes';

/** Sets a surface off from the screen below: by its shadow, and on black by a fine line. */
export const floating = (theme: Theme) => ({
  borderWidth: StyleSheet.hairlineWidth,
  borderColor: theme.style === 'dark' ? theme.divider : theme.transparent,
  boxShadow: '0 6px 24px rgba(0, 0, 0, 0.16)',
});

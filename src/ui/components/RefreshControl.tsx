/*
 * Draws the platform's pull-to-refresh spinner in the theme's colours; the caller's props are
 * spread last, so a colour passed in replaces the theme's.
 */
import { RefreshControl as NativeRefreshControl, type RefreshControlProps } from 'react-native';
import { useTheme } from '../theme/ThemeProvider';

export type { RefreshControlProps };

/** Pull to refresh, for a list's `refreshControl`. */
export function RefreshControl(props: RefreshControlProps) {
  const theme = useTheme();
  return (
    <NativeRefreshControl
      tintColor={theme.iconPrimary}
      colors={[theme.accent]}
      progressBackgroundColor={theme.elevation}
      {...props}
    />
  );
}

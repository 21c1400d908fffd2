import { hideAsync } from 'expo-splash-screen';
import { useEffect } from 'react';
import { useColorScheme } from '@/platform/colorScheme';
import { Failure } from '@/ui/feedback/Failure';
import { baseTheme, darkTheme } from '@/ui/theme/palettes';
import { ThemeContext } from '@/ui/theme/ThemeProvider';
import { getThemeStyleState, resolveThemeStyle } from '@/ui/theme/themeStyle';

/** All that is left when the app can't be drawn. It stands above the providers, since one of them may be the cause. */
export function RootFailure({ error }: { error: unknown }) {
  const isDark = resolveThemeStyle(getThemeStyleState(), useColorScheme()) === 'dark';
  // The navigator may never have come to it.
  useEffect(() => void hideAsync(), []);
  return (
    <ThemeContext value={isDark ? darkTheme : baseTheme}>
      <Failure error={error} />
    </ThemeContext>
  );
}

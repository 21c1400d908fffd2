import { useFocusEffect } from '@react-navigation/native';
import { setStatusBarStyle } from 'expo-status-bar';
import { useTheme } from '../theme/ThemeProvider';

/**
 * Suits the status bar's text to the screen whenever that comes to the front; without `content` to a page in the theme's
 * colour. Nobody uses the library's component: when one goes, it puts back what it knew, not what the screen below set.
 */
export function useStatusBarOnFocus(content?: 'light' | 'dark'): void {
  const { style } = useTheme();
  // A change of theme has all of them act again, so that the innermost keeps the last word.
  useFocusEffect(() => setStatusBarStyle(content ?? (style === 'dark' ? 'light' : 'dark')));
}

import { useNavigation } from '@react-navigation/native';
import { setStatusBarStyle } from 'expo-status-bar';
import { useEffect, useEffectEvent } from 'react';
import { useTheme } from '../theme/ThemeProvider';

/**
 * Suits the status bar's text to the screen whenever that comes to the front; without `content` to a page in the theme's
 * colour. Nobody uses the library's component: when one goes, it puts back what it knew, not what the screen below set.
 */
export function useStatusBarOnFocus(content?: 'light' | 'dark'): void {
  const navigation = useNavigation();
  const { style } = useTheme();
  const suit = useEffectEvent(() => setStatusBarStyle(content ?? (style === 'dark' ? 'light' : 'dark')));

  // It listens once, or after a change of theme it would be heard behind the screens that stand inside this one.
  useEffect(() => navigation.addListener('focus', () => suit()), [navigation]);
  // A change of theme has all of them act again, so that the innermost keeps the last word.
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above
  useEffect(() => {
    if (navigation.isFocused()) suit();
  }, [navigation, content, style]);
}

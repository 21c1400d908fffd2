import { useFocusEffect } from '@react-navigation/native';
import { setStatusBarStyle } from 'expo-status-bar';

/** Suits the status bar's content to the screen whenever that comes to the front. Tabs keep their screens below others. */
export const useStatusBarOnFocus = (content: 'light' | 'dark'): void =>
  useFocusEffect(() => setStatusBarStyle(content));

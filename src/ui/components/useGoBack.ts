import { NavigationContext } from '@react-navigation/native';
import { use } from 'react';

/** Leaves the current screen. Does nothing outside the navigator, where overlays live. */
export function useGoBack() {
  const navigation = use(NavigationContext);
  return () => navigation?.goBack();
}

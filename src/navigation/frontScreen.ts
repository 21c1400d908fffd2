import { NavigationContext } from '@react-navigation/native';
import { use, useEffect } from 'react';
import { useGlobalLoader } from '@/ui/feedback/GlobalLoader';
import type { LoaderHandle } from '@/ui/feedback/loader';
import { useToaster } from '@/ui/feedback/Toasts';
import type { Toaster } from '@/ui/feedback/toastStack';

interface ScreenFeedback {
  isFocused(): boolean;
  toaster: Toaster;
  loader: LoaderHandle;
}

const screens = new Set<ScreenFeedback>();

/** The toasts and the loader of the root stack's top screen, for work whose own screen is covered or gone. */
export const frontScreen = (): ScreenFeedback | undefined => [...screens].find((screen) => screen.isFocused());

/** Stands in every screen, inside its loader and toasts. */
export function OfferFeedback(): null {
  const navigation = use(NavigationContext);
  const toaster = useToaster();
  const loader = useGlobalLoader();
  useEffect(() => {
    if (!navigation || navigation.getParent()) return;
    const screen = { isFocused: () => navigation.isFocused(), toaster, loader };
    screens.add(screen);
    return () => void screens.delete(screen);
  }, [navigation, toaster, loader]);
  return null;
}

import { useRoute } from '@react-navigation/native';
import { type ComponentType, createContext, Fragment, memo, type ReactNode, use } from 'react';
import { ScreenAccountProvider } from '@/core/appState/useScreenAccount';
import { TapShield } from '@/ui/components/TapShield';
import { GlobalLoaderProvider } from '@/ui/feedback/GlobalLoader';
import { ToastProvider } from '@/ui/feedback/Toasts';
import { OfferFeedback } from './frontScreen';
import type { RouteName, Routes } from './routes';
import { ScreenBoundary } from './ScreenBoundary';

/** What hands out a wallet's keys stands around each screen. The app gives it here, since `security` is a layer above. */
export const KeysProvider = createContext<ComponentType<{ children: ReactNode }>>(Fragment);

/** A screen with its own key requests, loader and toasts. Its loader covers its passcode overlay. */
export function fragment<Props extends object>(Screen: ComponentType<Props>) {
  return memo(function ScreenFragment(props: Props) {
    const Keys = use(KeysProvider);
    return (
      <ScreenAccountProvider>
        <ScreenBoundary>
          <GlobalLoaderProvider>
            <Keys>
              <ToastProvider>
                <OfferFeedback />
                <Screen {...props} />
              </ToastProvider>
            </Keys>
          </GlobalLoaderProvider>
        </ScreenBoundary>
      </ScreenAccountProvider>
    );
  });
}

/**
 * The same for first start, onboarding and device security: here the passcode overlay covers the loader, and no decision
 * is taken by a tap that was meant for the screen before.
 */
export function systemFragment<Props extends object>(Screen: ComponentType<Props>) {
  return memo(function SystemFragment(props: Props) {
    const Keys = use(KeysProvider);
    return (
      <ScreenAccountProvider>
        <ScreenBoundary>
          <Keys>
            <GlobalLoaderProvider>
              <ToastProvider>
                <OfferFeedback />
                <Screen {...props} />
                <TapShield ms={500} />
              </ToastProvider>
            </GlobalLoaderProvider>
          </Keys>
        </ScreenBoundary>
      </ScreenAccountProvider>
    );
  });
}

type ParamsRead<Name extends RouteName> = undefined extends Routes[Name]
  ? Partial<NonNullable<Routes[Name]>>
  : Routes[Name];

const none = {};

/** The parameters of the nearest screen's route: `useParams<'Transfer'>()`. An empty record when there are none. */
export const useParams = <Name extends RouteName>(): ParamsRead<Name> =>
  (useRoute().params ?? none) as ParamsRead<Name>;

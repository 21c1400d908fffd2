import { useRoute } from '@react-navigation/native';
import { type ComponentType, memo } from 'react';
import { ScreenAccountProvider } from '@/core/appState/useScreenAccount';
import { AuthWalletKeysContextProvider } from '@/security/keys/KeysAuthProvider';
import { TapShield } from '@/ui/components/TapShield';
import { GlobalLoaderProvider } from '@/ui/feedback/GlobalLoader';
import { ToastProvider } from '@/ui/feedback/Toasts';
import { OfferFeedback } from './frontScreen';
import type { RouteName, Routes } from './routes';
import { ScreenBoundary } from './ScreenBoundary';

/** A screen with its own key requests, loader and toasts. Its loader covers its passcode overlay. */
export function fragment<Props extends object>(Screen: ComponentType<Props>) {
  return memo(function Fragment(props: Props) {
    return (
      <ScreenAccountProvider>
        <ScreenBoundary>
          <GlobalLoaderProvider>
            <AuthWalletKeysContextProvider>
              <ToastProvider>
                <OfferFeedback />
                <Screen {...props} />
              </ToastProvider>
            </AuthWalletKeysContextProvider>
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
    return (
      <ScreenAccountProvider>
        <ScreenBoundary>
          <AuthWalletKeysContextProvider>
            <GlobalLoaderProvider>
              <ToastProvider>
                <OfferFeedback />
                <Screen {...props} />
                <TapShield ms={500} />
              </ToastProvider>
            </GlobalLoaderProvider>
          </AuthWalletKeysContextProvider>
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

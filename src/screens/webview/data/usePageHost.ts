/*
 * Builds the `PageHost` through which a page's messages reach the app. The object is made anew on
 * each render, while the opening account's address and the closer are kept in state. Hooks are
 * called within the literal too, so none of its fields may hide one behind a condition.
 */
import { setStatusBarStyle } from 'expo-status-bar';
import { useState } from 'react';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { useMarkBannerHidden } from '@/core/preferences/hiddenBanners';
import { closeWhenOnTop } from '@/navigation/closeWhenOnTop';
import type { BaseNavigation } from '@/navigation/navigate';
import type { WebViewProps } from '@/navigation/params/webview';
import { useSupport } from '@/navigation/support/useSupport';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useKeysAuth } from '@/security/keys/KeysAuthProvider';
import { useToaster } from '@/ui/feedback/Toasts';
import type { HostState } from './hostState';
import { useUpdateLocalStorageStatus } from './localStorageStatus';
import type { PageHost } from './messages/pageHost';
import { useOpeningGate } from './useOpeningGate';

/** Joins a view to its screen and to the app. */
export function usePageHost(sourceUrl: string, props: WebViewProps & { refId?: string }, state: HostState): PageHost {
  const navigation = useTypedNavigation();
  const markHidden = useMarkBannerHidden();
  const { onSupport, onSupportWithMessage } = useSupport();
  // Keeps the account of the first render, so switching accounts later doesn't change whose page
  // this is; an address in `props` still goes first.
  const [openedWith] = useState(useScreenAccount()?.address);
  // Made on each render, a closer would forget that a close is under way.
  const [closeOnce] = useState(() => closer(navigation.base));
  return {
    sourceUrl,
    api: props,
    navigation,
    authContext: useKeysAuth(),
    isTestnet: useNetwork().isTestnet,
    address: props.address ?? openedWith,
    toaster: useToaster(),
    statusBar: {
      setStyle: (style) => setStatusBarStyle(style),
      setBackgroundColor: (statusBarColor) => state.view.dispatch({ statusBarColor }),
    },
    dispatchMainButton: state.mainButton.dispatch,
    dispatchNavigationOptions: state.options.dispatch,
    setLoaded: () => state.view.dispatch({ loaded: true }),
    close: () => closeOnce(props.onClose),
    openForPage: useOpeningGate(),
    onEnroll: props.onEnroll,
    setSubscribed: () => props.refId && markHidden(props.refId),
    updateLocalStorageStatus: useUpdateLocalStorageStatus(),
    onSupport,
    onSupportWithMessage,
  };
}

/**
 * Lets a second request to close pass without effect, so `onClose` isn't called twice for one
 * close. If the screen still has focus after `goBack`, the flag falls back and a later request
 * starts over, `onClose` included.
 */
function closer(screen: BaseNavigation) {
  let isClosing = false;
  return (onClose?: () => void) => {
    if (isClosing) return;
    isClosing = true;
    onClose?.();
    closeWhenOnTop(screen, () => {
      screen.goBack();
      // A passcode's overlay takes that move for itself.
      isClosing = !screen.isFocused();
    });
  };
}

import { useRoute } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { applyReturnStrategy } from '@/core/links/applyReturnStrategy';
import { useNetwork } from '@/core/network';
import { fragment, useParams } from '@/navigation/fragment';
import { closeScreen } from '@/navigation/navigate';
import type { TonConnectAuthParams } from '@/navigation/params/tonconnect';
import { type TypedNavigation, useTypedNavigation } from '@/navigation/typedNavigation';
import { useBackKey } from '@/navigation/useBackKey';
import { useKeysAuth } from '@/security/keys/KeysAuthProvider';
import { useObservable } from '@/ui/feedback/observable';
import { useToaster } from '@/ui/feedback/Toasts';
import { DappAuthComponent } from './components/DappAuthComponent';
import { type Approval, createApproval } from './data/approval';

/** A web app asks to connect: by a link, by a code, or as a page inside the wallet. */
export const TonConnectAuthenticateFragment = fragment(ConnectScreen);

function ConnectScreen() {
  const params = useParams<'TonConnectAuthenticate'>();
  const navigation = useTypedNavigation();
  const { isTestnet } = useNetwork();
  const { authenticate } = useKeysAuth();
  const toaster = useToaster();
  const showError = (message: string) => toaster.show({ message, type: 'error' });
  const { key } = useRoute();
  const close = () => closeScreen(navigation.base, key);

  const [approval] = useState(() => createApproval(params, { isTestnet, authenticate, showError, close }));
  const [exits] = useState(() => exitsOf(params, approval, navigation));
  const state = useObservable(approval.state);
  useEffect(() => {
    approval.load();
    return () => approval.close();
  }, [approval]);
  const hasSwitched = state.type === 'authorized' && state.hasSwitched;
  // A swipe would lead to the former wallet's screens.
  useEffect(() => {
    if (hasSwitched) navigation.setOptions({ gestureEnabled: false });
  }, [navigation.setOptions, hasSwitched]);
  useBackKey(params.type === 'callback' ? undefined : exits.backKey);

  return (
    <DappAuthComponent
      state={{ ...state, connector: 'ton-connect' }}
      single={params.type === 'callback'}
      onApprove={approval.approve}
      onCancel={exits.cancel}
      onGoBack={exits.goBackToApp}
    />
  );
}

/** The ways off the screen. Only a link has come from another app, to which the user may return. */
function exitsOf(params: TonConnectAuthParams, approval: Approval, navigation: TypedNavigation) {
  const strategy = params.type === 'link' ? params.query.ret : undefined;
  let isLeaving = false;

  function leave(returnsToApp: boolean) {
    if (isLeaving) return;
    isLeaving = true;
    // Before the app goes to the background.
    approval.close(true);
    const state = approval.state.get();
    if (state.type === 'authorized' && state.hasSwitched) navigation.navigateAndReplaceHome();
    else navigation.goBack();
    if (returnsToApp) handleReturnStrategy(strategy);
  }
  return {
    cancel: () => leave(!!strategy && 'app' in approval.state.get()),
    goBackToApp: () => leave(params.type === 'link'),
    // Going back comes here too.
    backKey: () => (isLeaving ? navigation.goBack() : leave(!!strategy)),
  };
}

/** Unlike after a transfer, "none" steps back too. */
const handleReturnStrategy = (strategy: string | undefined) =>
  applyReturnStrategy(!strategy || strategy === 'none' ? 'back' : strategy);

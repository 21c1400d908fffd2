import type { NavigationState, PartialState } from '@react-navigation/native';
import { accountInUseAtom } from '@/core/appState/useScreenAccount';
import type { Network } from '@/core/network';
import { rootStore } from '@/core/stores/rootStore';
import { t } from '@/i18n/t';
import type { Address } from '@/ton/address';
import type { LoaderHandle } from '@/ui/feedback/loader';
import type { Toaster, ToastProps } from '@/ui/feedback/toastStack';
import { frontScreen } from '../frontScreen';
import { isLocked } from '../lockGate';
import type { BaseNavigation } from '../navigate';
import type { TonConnectAuthParams } from '../params/tonconnect';
import type { TypedNavigation } from '../typedNavigation';

/** What an action has of the screen that took the link. */
export interface LinkContext {
  navigation: TypedNavigation;
  network: Network;
  /** The wallet in use when the link came. Null without one. */
  owner: Address | null;
  isLedger: boolean;
  /** How a web app's request to connect has come. */
  origin: TonConnectAuthParams['type'];
  /** The address of the page inside the wallet that has the link. */
  page?: string;
  /** The text itself, if the link was tapped outside the app or is a scanned code. */
  link?: string;
  toaster: Toaster;
  toastProps?: Partial<ToastProps>;
  loader: LoaderHandle;
}

/** The wallet in use, if it is of that kind: a software wallet stays selected below a hardware one. */
export function currentOwner(isLedger: boolean): Address | null {
  const inUse = rootStore().get(accountInUseAtom);
  return inUse?.isLedger === isLedger ? inUse.address : null;
}

/** An action that has waited asks this before it opens anything. */
export const isOwnerInUse = ({ owner, isLedger }: LinkContext): boolean =>
  !!owner && !!currentOwner(isLedger)?.equals(owner);

/** The screen that took the link may lie under another, or have closed. The unlock screen shows nothing of a link. */
function inSight(context: LinkContext): Pick<LinkContext, 'toaster' | 'toastProps' | 'loader'> {
  const front = frontScreen();
  return !front || context.navigation.base.isFocused() || isBehindLock(context.navigation) ? context : front;
}

export function showError(context: LinkContext, message: string): undefined {
  const { toaster, toastProps } = inSight(context);
  toaster.show({ ...toastProps, message, type: 'error' });
}

/** For a link that is damaged, or asks for what there isn't. */
export const refuseLink = (context: LinkContext) => showError(context, t('products.transactionRequest.invalidRequest'));

export async function withLoader<Result>(context: LinkContext, work: () => Promise<Result>): Promise<Result> {
  const hide = inSight(context).loader.show();
  try {
    return await work();
  } finally {
    hide();
  }
}

/** Through the screen's own handle: `navigationRef` isn't ready yet when home takes the link that started the app. */
function rootState(navigation: BaseNavigation): NavigationState {
  const parent = navigation.getParent<BaseNavigation | undefined>();
  return parent ? rootState(parent) : navigation.getState();
}

/** The screens over each other, the lowest first. */
export const openScreens = ({ base }: TypedNavigation) => rootState(base).routes;

export const isBehindLock = ({ base }: TypedNavigation): boolean => isLocked(rootState(base));

/** A text that changes when another screen comes on top, the unlock screen among them. */
export function screenOnTop({ base }: TypedNavigation): string {
  const { routes, index } = rootState(base);
  return `${routes[index]?.key}${movesIn(routes[index]?.state)}`;
}

/** A navigator on its first screen may have no state yet, so that screen adds nothing. */
function movesIn(state: NavigationState | PartialState<NavigationState> | undefined): string {
  const route = state?.routes[state.index ?? 0];
  return route ? `${state?.index ? `/${route.key}` : ''}${movesIn(route.state)}` : '';
}

/*
 * Turns one call of a page into an effect on its host. The name is first looked up whole in a map,
 * and a hit counts as consumed whatever the method then does. Other names go to the processors
 * whose prefix they begin with, where an open gate is a condition of being heard at all. The
 * methods are built from two wrappers: `withArgs` hands on arguments parsed by a schema, and `own`
 * asks for the gate and for the origin of the source. Nothing is kept here between calls; what
 * changes, changes through `asked.host`.
 */
import { z } from 'zod';
import { warn } from '@/core/log';
import { openOutsideRoute } from '@/navigation/outsideRoutes';
import type { NuvelaAIChatParams } from '@/navigation/params/chat';
import type { PageApi } from '@/navigation/params/webview';
import { supportChat } from '@/platform/outside/supportChat';
import { processToasterMessage } from '@/ui/feedback/processToasterMessage';
import * as auth from './authMethods';
import { processEmitterMessage } from './emitter';
import { processMainButtonMessage } from './mainButton';
import { type Asked, type Method, withArgs } from './method';
import { isOwnPage } from './pageHost';
import { safelyOpenUrl } from './safelyOpenUrl';
import { processStatusBarMessage } from './statusBar';
import * as wallet from './walletMethods';

/** What pages call. Four are the beginnings of names. */
export const DAppWebViewAPIMethod = {
  getLocalStorageStatus: 'localStorageStatus',
  getLastAuthTime: 'auth.getLastAuthTime',
  authenticate: 'auth.authenticate',
  lockAppWithAuth: 'auth.lockAppWithAuth',
  walletIsEnabled: 'wallet.isEnabled',
  walletCheckIfCardIsAlreadyAdded: 'wallet.checkIfCardIsAlreadyAdded',
  walletCheckIfCardsAreAdded: 'wallet.checkIfCardsAreAdded',
  walletCanAddCard: 'wallet.canAddCard',
  walletAddCardToWallet: 'wallet.addCardToWallet',
  eventEmitter: 'dapp-emitter',
  openUrl: 'openUrl',
  closeApp: 'closeApp',
  openEnrollment: 'openEnrollment',
  mainButton: 'main-button.',
  statusBar: 'status-bar.',
  toaster: 'toaster.',
  lockScroll: 'lockScroll',
  subscribed: 'subscribed',
  showKeyboardAccessoryView: 'showKeyboardAccessoryView',
  backPolicy: 'backPolicy',
  showIntercom: 'showIntercom',
  showIntercomWithMessage: 'showIntercomWithMessage',
  navigate: 'navigate',
  aiChat: 'aiChat',
  aiChatMessage: 'aiChatMessage',
  aiChatTx: 'aiChatTx',
  intercomTrackEvent: 'intercomTrackEvent',
} as const;
const Name = DAppWebViewAPIMethod;

/** For the origin that the view was opened with, and only where its opener has switched that interface on. */
const own =
  (gate: keyof PageApi | null, method: Method): Method =>
  (asked) =>
    (gate === null || asked.host.api[gate]) && isOwnPage(asked.address, asked.host) && method(asked);

/**
 * A page writes this report, so its shape is checked before it reaches the host. Fields that the
 * schema doesn't name are dropped by zod.
 */
const statusSchema = z.object({
  isAvailable: z.boolean(),
  isObjectAvailable: z.boolean(),
  keys: z.array(z.string()),
  totalSizeBytes: z.number(),
  error: z.string().optional(),
});

const takeStorageStatus: Method = ({ call, host }) => {
  // A report that doesn't fit leaves `data` undefined instead of throwing, so the call still
  // counts as consumed.
  const status = statusSchema.safeParse(call.data).data;
  // `error` comes first so that the spread can overwrite it. A report without an error thus
  // carries `error: undefined` and clears that of an earlier one.
  if (status) host.updateLocalStorageStatus({ error: undefined, ...status });
  else warn('Failed to update local storage status');
};

/**
 * An empty string is refused too: `openWithMessage('')` does nothing.
 */
const text = z.string().min(1);
/**
 * In JSON a value left out may arrive as null or as no key, so both pass, and the methods turn
 * null into undefined.
 */
const optionalText = z.string().nullish();
const chatArgs = z.object({ userId: optionalText, message: optionalText, tx: z.unknown().optional() });

/**
 * Builds the three chat methods, which differ only in how they pick the first message. An empty
 * `message` or a falsy `tx` gives undefined, and the chat then opens without one.
 */
const openChat = (firstMessage: (args: z.infer<typeof chatArgs>) => NuvelaAIChatParams['initMessage']) =>
  own(
    'useDappClient',
    withArgs(chatArgs, (args, { host }) =>
      host.navigation.navigate('NuvelaAIChat', { userId: args.userId ?? undefined, initMessage: firstMessage(args) }),
    ),
  );

/**
 * Has no `own` around it, so a page of another origin may call it. `safelyOpenUrl` is given the
 * caller's address along with the link.
 */
const openUrl = withArgs(z.object({ url: text }), ({ url }, { address, host }) => safelyOpenUrl(url, address, host));

/**
 * A host without `onEnroll` ignores the call.
 */
const openEnrollment = withArgs(z.object({ payload: optionalText }), ({ payload }, { host }) =>
  host.onEnroll?.(payload ?? undefined),
);

/**
 * Takes real booleans only: `lockScroll('yes')` is dropped, not read as true.
 */
const lockScroll = withArgs(z.object({ lock: z.boolean() }), ({ lock }, { host }) =>
  host.dispatchNavigationOptions({ type: 'setLockScroll', lockScroll: lock }),
);

const showAccessory = withArgs(z.object({ show: z.boolean() }), ({ show }, { host }) =>
  host.dispatchNavigationOptions({ type: 'setShowKeyboardAccessoryView', showKAV: show }),
);

/**
 * Takes any string, unlike the `backPolicy` of an address, which is narrowed to 'back' or 'close'
 * before it is dispatched.
 */
const setBackPolicy = withArgs(z.object({ backPolicy: z.string() }), ({ backPolicy }, { host }) =>
  host.dispatchNavigationOptions({ type: 'setBackPolicy', backPolicy }),
);

/**
 * `params` go on unparsed. Which routes a page may open is up to `openOutsideRoute`: 'Theme'
 * opens, 'WalletBackup' doesn't.
 */
const navigate = withArgs(z.object({ routeName: text, params: z.unknown().optional() }), (args, { host }) =>
  openOutsideRoute(host.navigation, args.routeName, args.params),
);

const writeToSupport = withArgs(z.object({ text }), (args, { host }) =>
  host.onSupportWithMessage({ message: args.text }),
);

/**
 * The promise needs its own `catch`: the `try` in `processWebViewMessage` is over by the time a
 * rejection arrives.
 */
const trackEvent = withArgs(
  z.object({ eventName: text, metadata: z.record(z.string(), z.unknown()).nullish() }),
  ({ eventName, metadata }) =>
    supportChat.logEvent(eventName, metadata ?? undefined).catch(() => warn('Failed to track intercom event')),
);

/** These are consumed whether their gate is open or not. */
const methods = new Map<string, Method>([
  [Name.getLocalStorageStatus, takeStorageStatus],
  [Name.getLastAuthTime, own('useAuthApi', auth.getLastAuthTime)],
  [Name.authenticate, own('useAuthApi', auth.authenticate)],
  [Name.lockAppWithAuth, own('useAuthApi', auth.lockAppWithAuth)],
  [Name.walletIsEnabled, own('useWalletAPI', wallet.walletIsEnabled)],
  [Name.walletCheckIfCardIsAlreadyAdded, own('useWalletAPI', wallet.walletCheckIfCardIsAlreadyAdded)],
  [Name.walletCheckIfCardsAreAdded, own('useWalletAPI', wallet.walletCheckIfCardsAreAdded)],
  [Name.walletCanAddCard, own('useWalletAPI', wallet.walletCanAddCard)],
  [Name.walletAddCardToWallet, own('useWalletAPI', wallet.walletAddCardToWallet)],
  [Name.openUrl, openUrl],
  [Name.closeApp, ({ host }) => host.close()],
  [Name.openEnrollment, own(null, openEnrollment)],
  [Name.lockScroll, lockScroll],
  [Name.subscribed, ({ host }) => host.setSubscribed()],
  [Name.showKeyboardAccessoryView, showAccessory],
  [Name.backPolicy, setBackPolicy],
  [Name.showIntercom, own('useSupportAPI', ({ host }) => host.onSupport())],
  [Name.showIntercomWithMessage, own('useSupportAPI', writeToSupport)],
  [Name.intercomTrackEvent, own('useSupportAPI', trackEvent)],
  [Name.navigate, own('useDappClient', navigate)],
  [Name.aiChat, openChat(() => undefined)],
  [Name.aiChatMessage, openChat(({ message }) => (message ? { type: 'message', message } : undefined))],
  [Name.aiChatTx, openChat(({ tx }) => (tx ? { type: 'tx', tx } : undefined))],
]);

/** Behind a closed gate these names are nobody's. */
const prefixes: [prefix: string, gate: keyof PageApi, process: (asked: Asked) => boolean][] = [
  [
    Name.mainButton,
    'useMainButton',
    ({ call, host, reply }) => processMainButtonMessage(call, host.dispatchMainButton, reply),
  ],
  [Name.statusBar, 'useStatusBar', ({ call, host }) => processStatusBarMessage(call, host.statusBar)],
  [Name.toaster, 'useToaster', ({ call, host }) => processToasterMessage(call, host.toaster)],
  [Name.eventEmitter, 'useEmitter', ({ call, host }) => processEmitterMessage(call, host.setLoaded)],
];

/** Whether the call was one for the app itself. What takes time answers later. */
export function processWebViewMessage(asked: Asked): boolean {
  const { name } = asked.call.data;
  try {
    // A Map has no inherited names, so a call named 'constructor' finds no method here.
    const method = methods.get(name);
    if (method) {
      // The result is ignored: a closed gate or another origin also ends in true, which keeps the
      // call from being passed on to the injection engine.
      method(asked);
      return true;
    }
    // The origin is not asked for here. With `useToaster` off, 'toaster.show' gives false and can
    // go on to the engine. With it on, the processor's own boolean decides.
    return prefixes.some(
      ([prefix, gate, process]) => asked.host.api[gate] && name.startsWith(prefix) && process(asked),
    );
  } catch {
    // Reached by what a method or processor throws at once; a promise that fails later doesn't
    // come here.
    warn('Failed to process webview message');
    return false;
  }
}

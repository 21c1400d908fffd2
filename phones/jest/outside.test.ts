/*
 * Checks which calls the app's ports to analytics, attribution, marketing, push and support chat
 * pass on to their native modules, and in which order. A test puts in the native modules it needs,
 * loads a port and calls it. It then compares the list that addNativeModule gave back, where a
 * call stands as its method's name followed by its arguments. Methods that a test supplies itself
 * don't appear in that list. Work that nobody awaits is given time by settled before anything is
 * compared.
 */
import { afterEach, beforeEach, expect, jest, test } from '@jest/globals';
import { settings } from '@/core/settings';
import { addNativeModule } from './addNativeModule';

// The ports' phone halves over their real libraries, whose native side is faked. Each test loads them anew.
const mockExpo = {
  AndroidImportance: { DEFAULT: 5 },
  setNotificationHandler: jest.fn<(handler: { handleNotification(): Promise<unknown> }) => void>(),
  setNotificationChannelAsync: jest.fn(),
  getPermissionsAsync: jest.fn(async () => ({ status: 'undetermined' })),
  requestPermissionsAsync: jest.fn(async () => ({ status: 'granted' })),
  getExpoPushTokenAsync: jest.fn(async (_options: object) => ({ type: 'expo', data: 'push-token' })),
  addPushTokenListener: jest.fn((_listener: (token: object) => void) => mockSubscription),
  addNotificationResponseReceivedListener: jest.fn((_listener: (response: object) => void) => mockSubscription),
  getLastNotificationResponse: jest.fn<() => object | null>(() => null),
  clearLastNotificationResponse: jest.fn(),
  dismissAllNotificationsAsync: jest.fn(),
};
/**
 * Declared after mockExpo, which is fine because the listeners there read it when they are called.
 */
const mockSubscription = { remove: jest.fn() };
// The factory gives back the same object after each reset of the modules, so a test can prepare it
// before the port is loaded and read its calls afterwards.
jest.mock('expo-notifications', () => mockExpo);

const isIos = process.env.EXPO_OS === 'ios';
const apiKey = `${isIos ? 'ios' : 'android'}_sdk-${'1'.repeat(40)}`;
const onFault = jest.fn();
/**
 * A timer fires after the promise callbacks that are already waiting, so short chains of them are
 * done by then.
 */
const settled = () => new Promise((done) => setTimeout(done, 0));
const broken = async () => {
  throw new Error('broken');
};

/**
 * Each entry requires its module when it is called, so the test gets the copy made after the last
 * reset. An import at the top would hold on to an older copy with its old state.
 */
const load = {
  attribution: (): typeof import('@/core/analytics/attribution') => require('@/core/analytics/attribution'),
  cachedLinking: (): typeof import('@/core/links/cachedLinking') => require('@/core/links/cachedLinking'),
  intake: (): typeof import('@/screens/links/open/data/intake') => require('@/screens/links/open/data/intake'),
  marketing: (): typeof import('@/core/analytics/marketing') => require('@/core/analytics/marketing'),
  mixpanel: (): typeof import('@/core/analytics/mixpanel') => require('@/core/analytics/mixpanel'),
  notifications: (): typeof import('@/platform/outside/notifications') => require('@/platform/outside/notifications'),
  push: (): typeof import('@/core/service/pushRegistration') => require('@/core/service/pushRegistration'),
  supportChat: (): typeof import('@/platform/outside/supportChat') => require('@/platform/outside/supportChat'),
};
/**
 * React Native is required anew here too. After a reset it has a new emitter, and an event on the
 * old one would reach no listener of the freshly loaded port.
 */
const emit = (event: string, value?: unknown) => require('react-native').DeviceEventEmitter.emit(event, value);

beforeEach(() => {
  // Ports keep state in their modules, such as whether they have started, and this makes them
  // forget it.
  jest.resetModules();
  // The admission is forgotten as well by the reset, so it is given again before a test loads a
  // port.
  require('@/platform/outside/admission').admitOutsideServices({ supportChat: { appId: 'app', apiKey }, onFault });
});
afterEach(() => {
  // Clears the recorded calls but leaves the fakes' implementations in place.
  jest.clearAllMocks();
});

test('analytics opens a project with automatic events, and passes each call on in its order', async () => {
  const calls = addNativeModule('MixpanelReactNative');
  const project = await load.mixpanel().mixpanelInst(true);
  project.track('screen', { screen: 'Swap' });
  await project.identify('EQ1');
  project.setUserProperty('campaignId', 'spring');
  // One call here becomes the union entries below, which differ in shape and number between the
  // platforms.
  project.addToUserList('wallets', ['EQ1']);
  project.reset();
  project.flush();
  await settled();

  const token = settings.MIXPANEL_SANDBOX;
  // On iOS the library sends a union twice.
  const unions = isIos ? Array(2).fill(['union', token, { wallets: ['EQ1'] }]) : [['union', token, 'wallets', ['EQ1']]];
  // The first three arguments alone are compared, and what the library adds after them is left
  // open.
  expect(calls[0]?.slice(0, 3)).toEqual(['initialize', token, true]);
  expect(calls.slice(1)).toEqual([
    ['track', token, 'screen', expect.objectContaining({ screen: 'Swap' })],
    ['identify', token, 'EQ1'],
    ['set', token, { campaignId: 'spring' }],
    ...unions,
    ['reset', token],
    ['flush', token],
  ]);
});

test('analytics that fails to start raises nothing for an event, and is tried again', async () => {
  // The first start fails and the second succeeds. As the test supplies this method itself, it
  // doesn't show in calls.
  const initialize = jest.fn(async () => {}).mockImplementationOnce(broken);
  const calls = addNativeModule('MixpanelReactNative', { initialize });
  await load.mixpanel().trackScreen('lost');
  await load.mixpanel().trackScreen('sent');
  await settled();
  // The event from before the failure is gone and not sent later, while the next one goes out
  // after a new start.
  expect(calls).toEqual([['track', settings.MIXPANEL_PROD, 'screen', expect.objectContaining({ screen: 'sent' })]]);
});

function addAppsFlyer(members?: Record<string, unknown>) {
  // The library looks for this second module too, though its calls are of no interest here.
  addNativeModule('PCAppsFlyer');
  return addNativeModule('RNAppsFlyer', members);
}

test.each([
  ['onDeepLinking', { deep_link_value: 'p/x' }],
  ['onInstallConversionDataLoaded', { is_first_launch: true, af_status: 'Non-organic', af_dp: 'quillon://p/x' }],
])('attribution hears %s from its start on', async (event, data) => {
  // The events are sent while the start is still running, so a port that began to listen only
  // after it would miss them.
  const initSdkWithPromise = jest.fn(async (_options: object) => {
    // The failure comes first and must neither reach the receiver nor keep the success after it
    // from being heard.
    emit(event, JSON.stringify({ status: 'failure', data: 'not found' }));
    emit(event, JSON.stringify({ status: 'success', data }));
  });
  const getAppsFlyerUID = (answer: (error: null, id: string) => void) => answer(null, 'install-1');
  const calls = addAppsFlyer({ initSdkWithPromise, getAppsFlyerUID });
  const attribution = load.attribution();
  const receive = jest.fn();
  attribution.setAttributionReceiver(receive);
  // The receiver is set before the start, as the link arrives during it.
  attribution.initAppsFlyer();
  attribution.trackAppsFlyerEvent('af_registration_complete', { method: 'create' });

  expect(await attribution.getAppsFlyerUID()).toBe('install-1');
  expect(initSdkWithPromise.mock.calls).toEqual([
    [
      {
        devKey: settings.APPSFLYER_KEY,
        appId: settings.APP_STORE_ID,
        isDebug: false,
        onInstallConversionDataListener: true,
        onDeepLinkListener: true,
      },
    ],
  ]);
  expect(receive.mock.calls).toEqual([['p/x']]);
  expect(calls).toEqual([['logEventWithPromise', 'af_registration_complete', { method: 'create' }]]);
});

test('libraries that fail at the start are logged, and stop nothing', async () => {
  addAppsFlyer({ initSdkWithPromise: broken });
  addNativeModule('MarketingModule', { executeAsyncOperation: broken });
  // This one throws at once, while the other two reject a promise, so both ways of failing are
  // covered.
  mockExpo.setNotificationHandler.mockImplementationOnce(() => {
    throw new Error('broken');
  });
  load.attribution().initAppsFlyer();
  load.push().presentNotifications();
  load.marketing().trackMaestraEvent('SessionStart', { walletID: 'EQ1' });
  await settled();
  // The second argument names the place of the fault. The names are sorted because the three
  // failures may arrive in any order.
  expect(onFault.mock.calls.map(([, place]) => place).sort()).toEqual([
    'outside:attribution',
    'outside:marketing',
    'outside:notifications',
  ]);
});

test('marketing does nothing until a build has its module', async () => {
  // The function is taken once and used both before and after the module appears, so it has to
  // look for the module at each call.
  const { trackMaestraEvent } = load.marketing();
  trackMaestraEvent('ViewSendPage', { walletID: 'EQ1' });
  await settled();
  const calls = addNativeModule('MarketingModule');
  trackMaestraEvent('ViewScanPage', { walletID: 'EQ1' });
  await settled();
  const operationBody = { customer: { ids: { cryptoAccountId: 'EQ1' } } };
  // The first event is dropped and not kept for later. The wallet's address goes out as
  // cryptoAccountId.
  expect(calls).toEqual([['executeAsyncOperation', { operationSystemName: 'ViewScanPage', operationBody }]]);
  // A missing module is an ordinary state and not a fault.
  expect(onFault).not.toHaveBeenCalled();
});

test('push asks once for a token, with a channel on Android and word to marketing on iOS', async () => {
  const marketingCalls = addNativeModule('MarketingModule');
  const push = load.push();
  push.presentNotifications();
  push.setupAPNsTokenHandler();
  expect(await push.registerForPushNotificationsAsync()).toBe('push-token');
  // Plays a device token to the listener that was added last, if there is one.
  mockExpo.addPushTokenListener.mock.lastCall?.[0]({ type: 'ios', data: 'device-token' });
  await settled();

  // The faked permission is still undetermined, so the user has to be asked, but one time is
  // enough.
  expect(mockExpo.requestPermissionsAsync).toHaveBeenCalledTimes(1);
  expect(mockExpo.getExpoPushTokenAsync).toHaveBeenCalledWith({ projectId: settings.PUSH_PROJECT_ID });
  expect(mockExpo.setNotificationChannelAsync.mock.calls).toEqual(
    isIos ? [] : [['default', { name: 'Default', importance: 5 }]],
  );
  // Each call is a name with one argument, so the list turns into an object and the order of the
  // two doesn't matter.
  expect(Object.fromEntries(marketingCalls)).toEqual(
    isIos ? { updateNotificationPermissions: true, updateAPNSToken: 'device-token' } : {},
  );
  // The handler is asked as the library would ask it: a notification that comes while the app is
  // open is shown and listed, without a sound or a badge.
  expect(await mockExpo.setNotificationHandler.mock.lastCall?.[0].handleNotification()).toEqual({
    shouldShowBanner: true,
    shouldShowList: true,
    shouldPlaySound: false,
    shouldSetBadge: false,
  });

  load.notifications().notifications.dismissAll();
  await settled();
  expect(mockExpo.dismissAllNotificationsAsync).toHaveBeenCalledTimes(1);
});

/**
 * The identifier also serves as the url, so the listener's calls show which tap they came from.
 */
const tapOn = (identifier: string, trigger: object | null = null) => ({
  actionIdentifier: 'open',
  notification: { date: 1, request: { identifier, trigger, content: { data: { url: identifier } } } },
});

test('a tap on a notification reaches those who still listen, and the one that started the app counts once', async () => {
  // The tap that started the app is handed out by this query, before any listener could hear it.
  mockExpo.getLastNotificationResponse.mockReturnValueOnce(tapOn('launch'));
  const { notifications } = load.notifications();
  const listener = jest.fn();
  // This subscription ends at once, so it must get neither the launch tap nor a later one.
  notifications.onOpened(listener)();
  const end = notifications.onOpened(listener);
  await settled();
  for (const [tap] of mockExpo.addNotificationResponseReceivedListener.mock.calls) {
    // The library reports the launch tap a second time, with the same identifier, and it must not
    // count again.
    tap(tapOn('launch'));
    // A push trigger brings a payload, which the listener gets beside the data. Without one there
    // is no payload in the result.
    tap(tapOn('later', { type: 'push', payload: { clickUrl: 'x' } }));
  }
  end();
  expect(listener.mock.calls).toEqual([
    [{ data: { url: 'launch' }, action: 'open' }],
    [{ data: { url: 'later' }, payload: { clickUrl: 'x' }, action: 'open' }],
  ]);
  expect(mockExpo.clearLastNotificationResponse).toHaveBeenCalledTimes(2);
  expect(mockSubscription.remove).toHaveBeenCalledTimes(1);
});

test('on iOS a tap on a marketing push is reported and opens its link, in a build that has the service', async () => {
  const { receiveTap } = load.intake();
  const { CachedLinking } = load.cachedLinking();
  const tap = { data: {}, payload: { clickUrl: 'https://quillon.test/swap' }, action: 'open' };
  // There is no marketing module yet, so the link in the payload is left alone on both platforms.
  receiveTap(tap);
  expect(CachedLinking.getLastLink()).toBeNull();

  const calls = addNativeModule('MarketingModule');
  receiveTap(tap);
  await settled();
  // With the module present, iOS reports the tap and opens its link, while Android still does
  // neither.
  expect(calls).toEqual(isIos ? [['trackPushClick', tap.payload, 'open']] : []);
  expect(CachedLinking.getLastLink()).toBe(isIos ? tap.payload.clickUrl : null);
});

function addIntercom(members?: Record<string, unknown>) {
  // The library reads the event's name from this constant, so it has to match the name that the
  // unread test emits.
  addNativeModule('IntercomEventEmitter', { UNREAD_COUNT_CHANGE_NOTIFICATION: 'unread' });
  return addNativeModule('IntercomModule', members);
}

test('the support chat starts once, and signs in and opens what it is asked to', async () => {
  const calls = addIntercom();
  const { supportChat } = load.supportChat();
  // Both calls come before the chat has started. They must share one start, so initialize stands
  // once in the list and ahead of both.
  await Promise.all([supportChat.logout(), supportChat.loginUnidentified()]);
  await supportChat.login({ userId: '7', languageOverride: 'de' });
  await supportChat.open('messages');
  await supportChat.open('home');
  await supportChat.openComposer('Hello');
  await supportChat.openArticle('about-recovery-phrase');
  await supportChat.logEvent('card_opened', { kind: 'virtual' });
  expect(calls).toEqual([
    ['initialize', apiKey, 'app'],
    ['logout'],
    ['loginUnidentifiedUser'],
    ['loginUserWithUserAttributes', { userId: '7', languageOverride: 'de' }],
    ['presentIntercomSpace', 'MESSAGES'],
    ['presentIntercomSpace', 'HOME'],
    ['presentMessageComposer', 'Hello'],
    ['presentContent', { type: 'ARTICLE', id: 'about-recovery-phrase' }],
    ['logEvent', 'card_opened', { kind: 'virtual' }],
  ]);
});

test('the support chat tells the unread count, now and at each change', async () => {
  addIntercom({ getUnreadConversationCount: async () => 2 });
  const listener = jest.fn();
  const end = load.supportChat().supportChat.onUnread(listener);
  await settled();
  // The count of 2 was asked for at the start, and from here on the events bring it.
  emit('unread', { count: 3 });
  // An event without a count is told as 0.
  emit('unread', {});
  end();
  // Comes after the end, so 4 must not be heard.
  emit('unread', { count: 4 });
  expect(listener.mock.calls).toEqual([[2], [3], [0]]);
});

test('nobody counts as signed in to a support chat that is missing or fails', async () => {
  const { supportChat } = load.supportChat();
  // The promise must reject, since a caller would take a quiet return for a successful sign-in.
  await expect(supportChat.loginUnidentified()).rejects.toThrow('no support chat');
  // Now the module is there but can't start, and the caller gets the error of the start itself.
  addIntercom({ initialize: broken });
  await expect(supportChat.loginUnidentified()).rejects.toThrow('broken');
});

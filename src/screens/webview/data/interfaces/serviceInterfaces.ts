/*
 * Builds the globals for the app lock, payment cards, client and support. The first two get
 * answers that carry no id, so oneAtATime keeps a single waiting callback: ask refuses a second
 * call at once, through that call's own callback, and takeCallback frees the place before the
 * answer is handed over. Each request made through ask therefore needs an answer, failures
 * included, or later ones stay refused. The other two only post, and have no __response.
 */
import { toScriptLiteral } from '@/tonconnect/pageScript';
import { defineGlobal } from './defineGlobal';

// What the app offers to its own services' pages. It belongs to the origin that a view was opened with.

export interface AuthParams {
  /** In milliseconds. */
  lastAuthTime?: number;
  /** Whether the app lock is on. */
  isSecured: boolean;
}

/**
 * Written into the page as a literal, so it has to be plain data, and later changes in the app
 * don't reach it.
 */
export interface ClientConfig {
  /** The build's number. */
  appVersion: number;
  platform: 'ios' | 'android';
  storeUrl: string;
}

/** One call at a time. The state is cleared before a callback runs, so that it may make the next call. */
const oneAtATime = `
  var isBusy = false;
  var current = null;
  function ask(name, args, callback, refusal) {
    if (isBusy) return void callback(refusal);
    isBusy = true;
    current = callback;
    post(name, args);
  }
  function takeCallback() {
    var callback = current;
    isBusy = false;
    current = null;
    return callback;
  }`;

/**
 * The answers are told apart by type. A number is looked for first, since a last time of 0 would
 * otherwise pass for no answer. In an object, isSecured is tried before isAuthenticated, and a
 * missing or zero lastAuthTime leaves the known one as it was. Only the global is frozen, not
 * params inside it, so the page sees the updates: after an answer with isSecured true and
 * lastAuthTime 5000, it reads both values from params.
 */
export const authAPI = (params: AuthParams): string =>
  defineGlobal(
    'quillon-auth',
    `${oneAtATime}
  var params = ${toScriptLiteral(params)};
  function askUser(name) {
    return function (callback) { ask(name, undefined, callback, { isAuthenticated: false, error: 'auth.inProgress' }); };
  }
  return {
    __AUTH_AVAILIBLE: true,
    params: params,
    getLastAuthTime: function (callback) {
      if (isBusy) return void callback({ error: 'auth.inProgress' });
      current = callback;
      post('auth.getLastAuthTime');
    },
    authenticate: askUser('auth.authenticate'),
    lockAppWithAuth: askUser('auth.lockAppWithAuth'),
    __response: function (answer) {
      var callback = takeCallback();
      var data = answer && answer.data;
      if (!callback) return;
      if (typeof data === 'number') return void callback((params.lastAuthTime = data));
      if (!data) return void callback({ error: 'auth.noResponse' });
      if (data.lastAuthTime) params.lastAuthTime = data.lastAuthTime;
      if (typeof data.isSecured === 'boolean') {
        params.isSecured = data.isSecured;
        callback({ isSecured: data.isSecured, lastAuthTime: data.lastAuthTime });
      } else if (typeof data.isAuthenticated === 'boolean') {
        callback({ isAuthenticated: data.isAuthenticated, lastAuthTime: data.lastAuthTime });
      }
    },
  };`,
  );

/** The phone's own wallet of payment cards. */
export const dappWalletAPI = `${defineGlobal(
  'dapp-wallet',
  `${oneAtATime}
  function call(name, args, callback) { ask('wallet.' + name, args, callback, { error: 'wallet.inProgress' }); }
  return {
    __DAPP_WALLET_AVAILABLE: true,
    isEnabled: function (callback) { call('isEnabled', undefined, callback); },
    checkIfCardIsAlreadyAdded: function (suffix, callback) {
      call('checkIfCardIsAlreadyAdded', { primaryAccountNumberSuffix: suffix }, callback);
    },
    checkIfCardsAreAdded: function (cardIds, callback) { call('checkIfCardsAreAdded', { cardIds: cardIds }, callback); },
    canAddCard: function (cardId, callback) { call('canAddCard', { cardId: cardId }, callback); },
    addCardToWallet: function (request, callback) { call('addCardToWallet', request, callback); },
    __response: function (answer) {
      var callback = takeCallback();
      var data = answer ? answer.data : null;
      if (callback) callback(data === null || data === undefined ? { error: 'wallet.noResponse' } : data);
    },
  };`,
)}true;`;

/**
 * Calls carry no id, and their arguments are wrapped in an object with named fields; closeApp
 * sends none. The posted name is the member's own, except that setBackPolicy posts "backPolicy".
 * Pages depend on the member's name and the app on the posted one, so the two can't be renamed as
 * one.
 */
export const dappClientAPI = (config: ClientConfig): string =>
  defineGlobal(
    'dapp-client',
    `
  return {
    __DAPP_CLIENT_AVAILABLE: true,
    config: ${toScriptLiteral(config)},
    openUrl: function (url) { post('openUrl', { url: url }); },
    openEnrollment: function (payload) { post('openEnrollment', { payload: payload }); },
    showKeyboardAccessoryView: function (show) { post('showKeyboardAccessoryView', { show: show }); },
    lockScroll: function (lock) { post('lockScroll', { lock: lock }); },
    subscribed: function (subscribed) { post('subscribed', { subscribed: subscribed }); },
    closeApp: function () { post('closeApp'); },
    setBackPolicy: function (backPolicy) { post('backPolicy', { backPolicy: backPolicy }); },
    navigate: function (routeName, params) { post('navigate', { routeName: routeName, params: params }); },
    aiChat: function (userId) { post('aiChat', { userId: userId }); },
    aiChatMessage: function (userId, message) { post('aiChatMessage', { userId: userId, message: message }); },
    aiChatTx: function (userId, tx) { post('aiChatTx', { userId: userId, tx: tx }); },
  };`,
  );

/**
 * The posted names differ from the members', so search for the posted one to find the receiving
 * side. Profiles and metadata cross as JSON, which leaves out functions and undefined fields.
 */
export const supportAPI = defineGlobal(
  'dapp-support',
  `
  return {
    __SUPPORT_AVAILABLE: true,
    show: function (userProfile) { post('showIntercom', { userProfile: userProfile }); },
    openWithMessage: function (text, userProfile) {
      post('showIntercomWithMessage', { text: text, userProfile: userProfile });
    },
    trackEvent: function (eventName, metadata) {
      post('intercomTrackEvent', { eventName: eventName, metadata: metadata });
    },
  };`,
);

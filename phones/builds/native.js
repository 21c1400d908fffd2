// The native side of a phone, as far as a start needs it. Runs before the bundle, in its scope; `phone` comes from
// startBundle.ts. A module that isn't named here exists, and all its calls do nothing.
{
  // These are the very objects that startBundle hands to the test, so the code below adds to them
  // in place. A new array or object here would stay unseen there.
  const { stores, texts, errors, requests, calls, given, nitroVersion } = phone;

  /** Has these members, and for any other name a function that does nothing, or what `make` gives. */
  const any = (members = {}, make) =>
    new Proxy(members, {
      get(known, name) {
        // A member that is null counts as known, so an absent module stays null instead of being
        // made up. `then` has to read as undefined: otherwise awaiting such a proxy would take it
        // for a promise that never settles.
        if (name in known || typeof name === 'symbol' || name === 'then') return known[name];
        // Names like getPermissionsAsync or getInitialURL answer with a promise, since callers may
        // chain on it. The others answer with another such proxy, so a chain of calls goes on
        // without an error.
        if (!make) return /Async$|^getInitial|^setStyle/.test(name) ? async () => {} : () => any();
        // Kept under its name, so a second read gets the same object.
        known[name] = make();
        return known[name];
      },
    });
  // The values can be read through getConstants() and as plain members. `more` is spread last, so
  // it wins over both.
  const withConstants = (values, more) => any({ getConstants: () => values, ...values, ...more });
  /** Each of these calls succeeds, and is noted as "Module.call". */
  const noting = (module, ...names) =>
    withConstants(
      {},
      Object.fromEntries(names.map((name) => [name, async () => void calls.push(`${module}.${name}`)])),
    );

  class Emitter {
    /**
     * No event is ever sent from here. A test that needs one gives its own addListener and calls
     * the listener itself.
     */
    addListener() {
      return { remove() {} };
    }
    removeAllListeners() {}
  }
  /** No server ever answers. */
  class Request extends Emitter {
    start(url) {
      requests.push(String(url));
      // Stays pending, so the app goes on waiting and has no network error to handle.
      return new Promise(() => {});
    }
    cancel() {}
  }

  const openStore = ({ id }) => {
    // A store that the test didn't fill begins empty, and opening an id again gives the same
    // values. startBundle reads "error-logs" from this same object.
    stores[id] ??= {};
    const values = stores[id];
    const get = (key) => values[key];
    return any({
      getString: get,
      getNumber: get,
      getBoolean: get,
      // Changes the object in place, because the getters hold on to it.
      set: (key, value) => Object.assign(values, { [key]: value }),
      remove: (key) => delete values[key],
      getAllKeys: () => Object.keys(values),
    });
  };

  const size = { width: 390, height: 844, scale: 3, fontScale: 1 };
  const insets = { top: 0, bottom: 0, left: 0, right: 0 };
  // Answers both the check and the request for permission, so push notifications stay denied.
  const refused = async () => ({ status: 'denied', granted: false });

  // A name with null is a module that the build doesn't have. Leaving the name out is not the
  // same: nativeModuleProxy then makes a module whose calls do nothing.
  const reactNativeModules = {
    BlobModule: null,
    EXDevLauncher: null,
    ExpoGo: null,
    ExpoObserve: null,
    ExpoUpdates: null,
    MarketingModule: null,
    AppState: withConstants({ initialAppState: 'active' }),
    BlePlx: noting('BlePlx', 'createClient'),
    DeviceInfo: withConstants({ Dimensions: { window: size, screen: size } }),
    ExceptionsManager: any({ reportException: ({ message }) => errors.push(message) }),
    IntercomModule: noting(
      'IntercomModule',
      'initialize',
      'logout',
      'loginUnidentifiedUser',
      'getUnreadConversationCount',
    ),
    LDMKTransportHIDModule: noting('LDMKTransportHIDModule', 'startScan'),
    MixpanelReactNative: noting('MixpanelReactNative', 'initialize', 'identify', 'track'),
    NativeMicrotasksCxx: { queueMicrotask: (task) => Promise.resolve().then(task) },
    NativePerformanceCxx: any({ now: Date.now }),
    NativeReactNativeFeatureFlagsCxx: any({}, () => () => undefined),
    PlatformConstants: withConstants({ Version: 35, osVersion: '26.0', reactNativeVersion: { major: 0, minor: 88 } }),
    QuickBase64: any({ base64ToArrayBuffer: phone.decodeBase64 }),
    RNAppsFlyer: noting('RNAppsFlyer', 'initSdkWithPromise'),
    RNCSafeAreaContext: withConstants({ initialWindowMetrics: { frame: size, insets } }),
  };

  const expoModules = {
    ExpoGo: null,
    ExpoObserve: null,
    ExpoUpdates: null,
    ExponentConstants: {},
    ExpoDevice: { isDevice: true },
    ExpoFetchModule: any({ NativeRequest: Request, NativeResponse: Emitter }),
    ExpoIap: any({
      initConnection: async () => true,
      getStorefront: async () => 'DE',
      endConnection: async () => true,
    }),
    ExpoLinking: any({ getLinkingURL: () => null }),
    ExpoNotificationsEmitter: any({ getLastNotificationResponse: () => null }),
    ExpoLocalization: any({ getLocales: () => [{}] }),
    ExpoNotificationPermissionsModule: any({
      getPermissionsAsync: refused,
      requestPermissionsAsync: () => {
        calls.push('ExpoNotificationPermissionsModule.requestPermissionsAsync');
        return refused();
      },
    }),
  };

  // A given module replaces the one above as a whole. With only getLinkingURL given for
  // ExpoLinking, its other names fall back to doing nothing.
  for (const [name, members] of Object.entries(given)) {
    const modules = name.startsWith('Expo') ? expoModules : reactNativeModules;
    modules[name] = members && withConstants(members);
    // Expo's modules can be looked up in either registry, so null for ExpoPushTokenManager has to
    // remove it from both.
    if (!members) reactNativeModules[name] = null;
  }

  const no = () => false;
  Object.assign(globalThis, {
    Function: new Proxy(Function, {
      // The engine has no JIT, so what is compiled while the app runs costs more than it gains.
      construct(target, code) {
        // Noted among the native calls, so a test that expects no calls also fails when code is
        // compiled.
        calls.push('new Function');
        return new target(...code);
      },
    }),
    HermesInternal: { hasPromise: () => true },
    RN$Bridgeless: true,
    RN$registerCallableModule() {},
    nativeLoggingHook() {},
    nativeModuleProxy: any(reactNativeModules, () => withConstants({})),
    nativeFabricUIManager: any({
      createNode(_tag, name, _root, props) {
        // React Native's renderer makes an RCTRawText node for each piece of text. What `shows`
        // waits for is collected here.
        if (name === 'RCTRawText') texts.push(props.text);
        return {};
      },
    }),
    NitroModulesProxy: any({
      version: nitroVersion,
      createHybridObject: () => any({ createMMKV: openStore, randomFillSync: (bytes) => bytes }),
    }),
    __nativeComponentRegistry__hasComponent: () => true,
    __reanimatedModuleProxy: any({ getStaticFeatureFlag: no, getSettledUpdates: () => [] }),
    __workletsModuleProxy: any({ getStaticFeatureFlag: no }),
    expo: {
      EventEmitter: Emitter,
      NativeModule: Emitter,
      SharedObject: Emitter,
      SharedRef: Emitter,
      getViewConfig: () => ({ validAttributes: {} }),
      modules: any(expoModules, any),
    },
  });
}

import { hasNativeModule, library } from './library';

export type AttributionData = Readonly<Record<string, unknown>>;
type Listener = (data: AttributionData) => void;

/** Tells which campaign brought the user. Listeners are set before `init`. */
export interface Attribution {
  onDeepLink(listener: Listener): void;
  onInstallConversion(listener: Listener): void;
  init(options: Readonly<Record<string, string | number | boolean>>): void;
  logEvent(name: string, values: Readonly<Record<string, string>>): void;
  /** The service's id of this install. */
  getInstallId(): Promise<string>;
}

/** What we use of the library. Its own declarations lead into sources that don't compile under our rules. */
interface AppsFlyer {
  onDeepLink(listener: (result: { data?: unknown }) => void): () => void;
  onInstallConversionData(listener: (result: { data?: unknown }) => void): () => void;
  initSdk(options: object): Promise<string>;
  logEvent(name: string, values: object): Promise<string>;
  getAppsFlyerUID(callback: (error: Error | null, id: string) => void): void;
}

const { ask, tell } = library(
  'attribution',
  hasNativeModule('RNAppsFlyer'),
  (): AppsFlyer => require('react-native-appsflyer').default,
);

/** The library wraps what it found. Where it found nothing, `data` is a text or absent. */
const unwrapped =
  (listener: Listener) =>
  ({ data }: { data?: unknown }) => {
    if (data && typeof data === 'object') listener(data as AttributionData);
  };

export const attribution: Attribution = {
  onDeepLink: (listener) => tell((appsFlyer) => appsFlyer.onDeepLink(unwrapped(listener))),
  onInstallConversion: (listener) => tell((appsFlyer) => appsFlyer.onInstallConversionData(unwrapped(listener))),
  init: (options) => tell((appsFlyer) => appsFlyer.initSdk(options)),
  logEvent: (name, values) => tell((appsFlyer) => appsFlyer.logEvent(name, values)),
  getInstallId: async () => (await ask(installId)) ?? 'local-install',
};

const installId = (appsFlyer: AppsFlyer) =>
  new Promise<string>((done, failed) => appsFlyer.getAppsFlyerUID((error, id) => (error ? failed(error) : done(id))));

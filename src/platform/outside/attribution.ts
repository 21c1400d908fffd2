import { recorder } from './calls';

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

const record = recorder('attribution');
const listeners: { deepLink?: Listener; installConversion?: Listener } = {};

export const attribution: Attribution = {
  onDeepLink(listener) {
    listeners.deepLink = listener;
  },
  onInstallConversion(listener) {
    listeners.installConversion = listener;
  },
  init: (options) => record('init', options),
  logEvent: (name, values) => record('logEvent', name, values),
  getInstallId: async () => 'local-install',
};

/** What the service would report. */
export const reportAttribution = (kind: keyof typeof listeners, data: AttributionData): void => listeners[kind]?.(data);

/*
 * Passes analytics calls to the Mixpanel library, which is loaded and started at the first call
 * that the build admits. Calls with a promise go through `ask`, so their failures reach the
 * caller, while the others go through `tell`, which reports failures to the admission. Each opened
 * project keeps its own instance and loading state.
 */
import type * as MixpanelLibrary from 'mixpanel-react-native';
import { hasNativeModule, library } from './library';

/** One project of the product analytics service. */
export interface AnalyticsProject {
  init(): Promise<void>;
  track(event: string, properties?: Record<string, unknown>): void;
  identify(id: string): Promise<void>;
  reset(): void;
  flush(): void;
  setUserProperty(name: string, value: unknown): void;
  /** Adds values to a list property of the user, each once. */
  addToUserList(name: string, values: unknown[]): void;
}

export function openAnalytics(token: string): AnalyticsProject {
  const { ask, tell } = library('analytics', hasNativeModule('MixpanelReactNative'), async () => {
    const { Mixpanel }: typeof MixpanelLibrary = require('mixpanel-react-native');
    const trackAutomaticEvents = true;
    const mixpanel = new Mixpanel(token, trackAutomaticEvents);
    // Calls wait for this promise, so none reaches the instance before it has started.
    await mixpanel.init();
    return mixpanel;
  });
  return {
    // The empty work only forces the load; where the service is off, it resolves without one.
    init: () => ask(() => {}),
    track: (event, properties) => tell((mixpanel) => mixpanel.track(event, properties)),
    identify: (id) => ask((mixpanel) => mixpanel.identify(id)),
    reset: () => tell((mixpanel) => mixpanel.reset()),
    flush: () => tell((mixpanel) => mixpanel.flush()),
    setUserProperty: (name, value) => tell((mixpanel) => mixpanel.getPeople().set(name, value)),
    addToUserList: (name, values) => tell((mixpanel) => mixpanel.getPeople().union(name, values)),
  };
}

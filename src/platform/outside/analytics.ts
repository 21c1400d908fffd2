import { recorder } from './calls';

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

const record = recorder('analytics');

/** Records its calls, each with the project's token first. */
export const openAnalytics = (token: string): AnalyticsProject => ({
  init: async () => record('init', token),
  track: (event, properties) => record('track', token, event, properties),
  identify: async (id) => record('identify', token, id),
  reset: () => record('reset', token),
  flush: () => record('flush', token),
  setUserProperty: (name, value) => record('setUserProperty', token, name, value),
  addToUserList: (name, values) => record('addToUserList', token, name, values),
});

/*
 * Stands in for the analytics service in the browser by adding each call to the shared list of
 * outside calls. Nothing is sent, and the calls that return promises resolve at once.
 */
import type { AnalyticsProject } from './analytics';
import { recorder } from './calls';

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

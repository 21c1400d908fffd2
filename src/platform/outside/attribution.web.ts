/*
 * Records attribution calls in the browser and lets a caller play the service's reports to the
 * listeners that were set.
 */
import type { Attribution, AttributionData } from './attribution';
import { recorder } from './calls';

type Listener = (data: AttributionData) => void;

const record = recorder('attribution');
/**
 * One listener for each kind: setting another replaces it, and a report without one is dropped.
 */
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

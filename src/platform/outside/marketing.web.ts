/*
 * Records marketing calls in the browser in place of a native module, and says that the service is
 * present, so callers take that path.
 */
import { recorder } from './calls';
import type { Marketing } from './marketing';

const record = recorder('marketing');

export const marketing: Marketing = {
  executeAsyncOperation: (operation) => record('executeAsyncOperation', operation),
  updateAPNSToken: (token) => record('updateAPNSToken', token),
  updateNotificationPermissions: (granted) => record('updateNotificationPermissions', granted),
  trackPushClick: (payload, action) => record('trackPushClick', payload, action),
  isPresent: () => true,
};

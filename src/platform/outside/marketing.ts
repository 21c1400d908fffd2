import { recorder } from './calls';

/** The marketing push and event service. Nothing waits for it. */
export interface Marketing {
  executeAsyncOperation(operation: { operationSystemName: string; operationBody: unknown }): void;
  /** iOS: the device's own push token. */
  updateAPNSToken(token: string): void;
  updateNotificationPermissions(granted: boolean): void;
}

const record = recorder('marketing');

export const marketing: Marketing = {
  executeAsyncOperation: (operation) => record('executeAsyncOperation', operation),
  updateAPNSToken: (token) => record('updateAPNSToken', token),
  updateNotificationPermissions: (granted) => record('updateNotificationPermissions', granted),
};

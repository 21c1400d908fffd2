import { NativeModules } from 'react-native';
import { hasNativeModule, library } from './library';

/** The marketing push and event service. Nothing waits for it. */
export interface Marketing {
  executeAsyncOperation(operation: { operationSystemName: string; operationBody: unknown }): void;
  /** iOS: the device's own push token. */
  updateAPNSToken(token: string): void;
  updateNotificationPermissions(granted: boolean): void;
  /** iOS: a tap on one of the service's pushes. */
  trackPushClick(payload: unknown, action: string): void;
  /** Whether this build has the service. */
  isPresent(): boolean;
}

/** No library comes with the app: a build that wants the service adds a native module with these calls. */
const MODULE = 'MarketingModule';
const isPresent = hasNativeModule(MODULE);
const { tell } = library('marketing', isPresent, () => ({ native: NativeModules[MODULE] as Marketing }));

export const marketing: Marketing = {
  executeAsyncOperation: (operation) => tell(({ native }) => native.executeAsyncOperation(operation)),
  updateAPNSToken: (token) => tell(({ native }) => native.updateAPNSToken(token)),
  updateNotificationPermissions: (granted) => tell(({ native }) => native.updateNotificationPermissions(granted)),
  trackPushClick: (payload, action) => tell(({ native }) => native.trackPushClick(payload, action)),
  isPresent,
};

import { equalBytes } from '@/ton/bytes';
import { getAppState } from './appState';

/** Whether no second wallet on the device has the key. Else that one keeps whatever belongs to the key. */
export const isLastOfKey = (publicKey: Uint8Array): boolean =>
  getAppState().addresses.filter((other) => equalBytes(other.publicKey, publicKey)).length <= 1;

import type * as Android from './usb';

/** iOS gives apps no way to such a device. This keeps the kit out of its bundle. */
export const createUsb: typeof Android.createUsb = () => ({
  openUsb: () => Promise.reject(new Error('iOS has no USB connection')),
  watchUsb: () => () => {},
});

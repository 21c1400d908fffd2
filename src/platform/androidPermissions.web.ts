import type * as Phone from './androidPermissions';

export const androidLevel: typeof Phone.androidLevel = () => 0;

/** A browser asks when a device is opened. */
export const obtainPermissions: typeof Phone.obtainPermissions = async () => true;

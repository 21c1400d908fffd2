import { expo } from '../../app.json';

/** The version that the stores show, such as "1.0.0". */
export const appVersion: string = expo.version;

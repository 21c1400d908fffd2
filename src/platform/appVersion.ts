import { version } from '../../package.json';

export const appName = 'Quillon';

/** The version that the stores show, such as "1.0.0". */
export const appVersion: string = version;

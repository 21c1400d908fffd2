import { deviceRegion } from '@/platform/locale';

/** The three-letter country of the app store account that installed the app. */
export const getStoreFront = (): string | undefined => undefined;

export const getCountryCodes = () => ({ countryCode: deviceRegion(), storeFrontCode: getStoreFront() });

import { getCalendars, getLocales } from 'expo-localization';

/** Language code of the device's first preferred language, without a region. */
export const deviceLanguage = (): string => getLocales()[0].languageCode ?? 'en';

/** Two-letter code of the country that the device is set to. */
export const deviceRegion = (): string | undefined => getLocales()[0].regionCode ?? undefined;

/** What the device's number settings put between whole and fraction digits. */
export const decimalSeparator = (): string => getLocales()[0].decimalSeparator ?? '.';

export const uses24HourClock = (): boolean => getCalendars()[0].uses24hourClock ?? true;

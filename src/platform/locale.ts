import { getCalendars, getLocales } from 'expo-localization';

/** Language code of the device's first preferred language, without a region. */
export const deviceLanguage = (): string => getLocales()[0].languageCode ?? 'en';

/** What the device's number settings put between whole and fraction digits. */
export const decimalSeparator = (): string => getLocales()[0].decimalSeparator ?? '.';

export const uses24HourClock = (): boolean => getCalendars()[0].uses24hourClock ?? true;

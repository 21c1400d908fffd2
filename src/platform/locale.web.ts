/** Language code of the browser's first preferred language, without a region. */
export const deviceLanguage = (): string => new Intl.Locale(navigator.language).language;

/** Two-letter code of the country that the browser's language names, or most likely means. */
export const deviceRegion = (): string | undefined => new Intl.Locale(navigator.language).maximize().region;

/** What the browser's locale puts between whole and fraction digits. Every amount asks, so it makes no formatter. */
export const decimalSeparator = (): string => (0.5).toLocaleString(navigator.language).charAt(1);

export const uses24HourClock = (): boolean =>
  !new Intl.DateTimeFormat(navigator.language, { hour: 'numeric' }).resolvedOptions().hour12;

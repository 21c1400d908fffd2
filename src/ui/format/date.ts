import { format } from 'date-fns/format';
import { isSameDay } from 'date-fns/isSameDay';
import { isSameYear } from 'date-fns/isSameYear';
import { isValid } from 'date-fns/isValid';
import { enUS } from 'date-fns/locale/en-US';
import { subDays } from 'date-fns/subDays';
import { dateLocale } from '@/i18n/language';
import { t } from '@/i18n/t';
import { uses24HourClock } from '@/platform/locale';
import { chainNow } from '@/sync/blocks/chainClock';

const timePattern = uses24HourClock() ? 'HH:mm' : 'hh:mm aa';

/** Where a day is not "4 May", or a whole date not the locale's long form. */
const patterns: Readonly<Record<string, { day?: string; preview?: string; whole?: string }>> = {
  en: { preview: 'MMMM dd, yyyy' },
  de: { day: 'd. MMMM' },
  es: { day: "d 'de' MMMM" },
  pt: { day: "d 'de' MMMM" },
  uk: { whole: 'd MMMM y' },
};

/** A time that no calendar has gives an invalid date, and an empty text. */
const toDate = (seconds: number) => new Date(seconds * 1000);

/** The day of a Unix time: "Today", "Yesterday", else a date. One of this year has its year only in a preview. */
export function formatDate(seconds: number, place: 'list' | 'preview' = 'list'): string {
  const date = toDate(seconds);
  if (!isValid(date)) return '';
  const now = chainNow();
  if (isSameDay(date, now)) return t('common.today');
  if (isSameDay(date, subDays(now, 1))) return t('common.yesterday');
  const { day = 'd MMMM', whole = 'PPP', preview = whole } = patterns[t('lang')] ?? {};
  const ofThisYear = place === 'list' ? day : preview;
  return format(date, isSameYear(date, now) ? ofThisYear : whole, { locale: dateLocale() });
}

export function formatTime(seconds: number): string {
  const date = toDate(seconds);
  return isValid(date) ? format(date, timePattern, { locale: enUS }) : '';
}

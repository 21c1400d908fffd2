import { format } from 'date-fns/format';
import { isThisYear } from 'date-fns/isThisYear';
import { isToday } from 'date-fns/isToday';
import { isValid } from 'date-fns/isValid';
import { isYesterday } from 'date-fns/isYesterday';
import { enUS } from 'date-fns/locale/en-US';
import { ru } from 'date-fns/locale/ru';
import { t } from '@/i18n/t';
import { uses24HourClock } from '@/platform/locale';

const timePattern = uses24HourClock() ? 'HH:mm' : 'hh:mm aa';

/** A time that no calendar has gives an invalid date, and an empty text. */
const toDate = (seconds: number) => new Date(seconds * 1000);

/** The day of a Unix time: "Today", "Yesterday", in this year `pattern`, else the long form with the year. */
export function formatDate(seconds: number, pattern = 'd MMMM'): string {
  const date = toDate(seconds);
  if (!isValid(date)) return '';
  if (isToday(date)) return t('common.today');
  if (isYesterday(date)) return t('common.yesterday');
  return format(date, isThisYear(date) ? pattern : 'PPP', { locale: t('lang') === 'ru' ? ru : enUS });
}

export function formatTime(seconds: number): string {
  const date = toDate(seconds);
  return isValid(date) ? format(date, timePattern, { locale: enUS }) : '';
}

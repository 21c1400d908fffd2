import { endOfDay } from 'date-fns/endOfDay';
import { format } from 'date-fns/format';
import { isThisYear } from 'date-fns/isThisYear';
import { isToday } from 'date-fns/isToday';
import { isYesterday } from 'date-fns/isYesterday';
import { enUS } from 'date-fns/locale/en-US';
import { ru } from 'date-fns/locale/ru';
import { t } from '@/i18n/t';
import { uses24HourClock } from '@/platform/locale';

const timePattern = uses24HourClock() ? 'HH:mm' : 'hh:mm aa';

const toDate = (seconds: number) => new Date(seconds * 1000);

/** The day of a Unix time: "Today", "Yesterday", in this year `pattern`, else the long form with the year. */
export function formatDate(seconds: number, pattern = 'd MMMM'): string {
  const date = toDate(seconds);
  if (isToday(date)) return t('common.today');
  if (isYesterday(date)) return t('common.yesterday');
  return format(date, isThisYear(date) ? pattern : 'PPP', { locale: t('lang') === 'ru' ? ru : enUS });
}

export const formatTime = (seconds: number): string => format(toDate(seconds), timePattern, { locale: enUS });

/** Equal for all times of one local calendar day. */
export const getDateKey = (seconds: number): string => String(endOfDay(toDate(seconds)));

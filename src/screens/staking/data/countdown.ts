import { t } from '@/i18n/t';

const twoDigits = (count: number) => String(Math.floor(count)).padStart(2, '0');

/** "in 36:00:00": hours are not folded into days. "soon" once the time has run out. */
export function countdownText(left: number, hidePrefix = false): string {
  if (left <= 0) return t('common.soon');
  const time = [left / 3600, (left % 3600) / 60, left % 60].map(twoDigits).join(':');
  return hidePrefix ? time : `${t('common.in')} ${time}`;
}

/** Of a staking cycle, in seconds. */
export const cycleLength = (isTestnet: boolean) => (isTestnet ? 28_800 : 129_600);

/** How much of the ring is drawn: five points less than has passed. */
export const cycleFill = (left: number, cycle: number): number =>
  Math.min(Math.max(95 - Math.floor((left * 100) / cycle), 0), 100) / 100;

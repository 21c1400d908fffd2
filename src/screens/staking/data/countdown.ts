import { t } from '@/i18n/t';

/** Hours are not folded into days. */
const getDuration = (seconds: number) => ({
  hours: Math.floor(seconds / 3600),
  minutes: Math.floor((seconds % 3600) / 60),
  seconds: seconds % 60,
});

/** "in 36:00:00". "soon" once the time has run out. */
export function countdownText(left: number, hidePrefix = false): string {
  if (left <= 0) return t('common.soon');
  const { hours, minutes, seconds } = getDuration(left);
  const time = [hours, minutes, seconds].map((count) => String(count).padStart(2, '0')).join(':');
  return hidePrefix ? time : `${t('common.in')} ${time}`;
}

/** Of a staking cycle, in seconds. */
export const cycleLength = (isTestnet: boolean) => (isTestnet ? 28_800 : 129_600);

/** How much of the ring is drawn: five points less than has passed. */
export const cycleFill = (left: number, cycle: number): number =>
  Math.min(Math.max(95 - Math.floor((left * 100) / cycle), 0), 100) / 100;

import { currentLanguage } from '@/i18n/language';
import type { DataDrivenBanner } from '@/sync/card/useIsNuvelaInvited';

export type BannerContent = DataDrivenBanner['content'];

/** The service writes in two languages, and may leave the Russian text empty. */
export function bannerTexts({ title, subtitle, action }: BannerContent) {
  const isRussian = currentLanguage() === 'ru';
  const read = ({ en, ru }: BannerContent['title']) => (isRussian && ru) || en;
  return { title: read(title), subtitle: read(subtitle), action: read(action) };
}

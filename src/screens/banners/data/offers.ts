import { isSecureUrl } from '@/core/links/isSecureUrl';
import type { AddressInviteCheck, DataDrivenBanner } from '@/sync/card/useIsNuvelaInvited';
import type { BannerProduct } from './useBanners';

interface Facts {
  /** Absent while the check is under way or has failed. */
  invite: AddressInviteCheck | undefined;
  hasCardAccounts: boolean;
  isLedger?: boolean;
}

interface Offers<CardOffer = DataDrivenBanner | 'built-in'> {
  promo?: BannerProduct;
  serverBanners: readonly DataDrivenBanner[];
  /** The service's own words for it, else the app's. */
  cardOffer?: CardOffer;
}

/** What home offers. That of a hardware wallet has no banners of the service, so they don't displace its card offer. */
export function homeOffers({ invite, hasCardAccounts, isLedger }: Facts, promo: BannerProduct | null = null): Offers {
  if (!invite) return { serverBanners: [], promo: promo && isSecureUrl(promo.url) ? promo : undefined };
  if (!invite.allowed) return { serverBanners: [] };
  const serverBanners = isLedger ? [] : (invite.banners ?? []);
  if (hasCardAccounts || serverBanners.length > 0) return { serverBanners };
  return { serverBanners, cardOffer: invite.banner ?? 'built-in' };
}

/** What the settings offer. They have no offer in the app's own words. */
export function settingsOffers({ invite, hasCardAccounts }: Facts): Offers<DataDrivenBanner> {
  if (!invite?.allowed) return { serverBanners: [] };
  const serverBanners = invite.settingsBanners ?? [];
  if (hasCardAccounts || serverBanners.length > 0) return { serverBanners };
  return { serverBanners, cardOffer: invite.settingsBanner ?? undefined };
}

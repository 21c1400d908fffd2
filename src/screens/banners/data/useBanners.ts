/*
 * Gets the advertised product from the service through React Query and withholds it once its id is
 * among the hidden banners. `useBanners` builds the query for the current language, the query
 * function asks the service and starts loading the picture, and the hook filters the cached answer
 * on render. Hiding a banner therefore needs no new request.
 */
import { queryOptions, useQuery } from '@tanstack/react-query';
import { Image } from 'expo-image';
import { z } from 'zod';
import { isSecureUrl } from '@/core/links/isSecureUrl';
import { useHiddenBanners } from '@/core/preferences/hiddenBanners';
import { getFromService } from '@/core/service/serviceApi';
import { settings } from '@/core/settings';
import { currentLanguage } from '@/i18n/language';
import { appVersion } from '@/platform/appVersion';
import { isIos } from '@/platform/os';
import { queries } from '@/sync/cache/queries';

const productSchema = z.object({
  /** Its page has it hidden under this id. */
  id: z.string(),
  image: z.string(),
  title: z.string(),
  description: z.string(),
  url: z.string(),
});
export type BannerProduct = z.infer<typeof productSchema>;

const bannersSchema = z.object({ product: productSchema.nullable() });
export type Banners = z.infer<typeof bannersSchema>;

type Audience = Record<'version' | 'buildNumber' | 'platform' | 'language', string>;

/** Null when the service has none. */
async function fetchBanners({ version, buildNumber, platform, language }: Audience): Promise<Banners | null> {
  const query = new URLSearchParams({ version, buildNumber, platform, language });
  const banners = await getFromService(`/ads/banners?${query}`, bannersSchema.nullable());
  // The picture is loaded ahead only if its address passes `isSecureUrl`. Nothing waits for it and
  // its failure is swallowed, so a broken picture neither delays nor fails the banners.
  const image = banners?.product?.image;
  if (image && isSecureUrl(image)) Image.prefetch(image).catch(() => {});
  return banners;
}

function bannersQuery(language: string) {
  const buildNumber = `${settings.BUILD_NUMBER}`;
  // The key holds what can alter the answer, so another language reads another cache entry. Within
  // 300,000 ms, five minutes, a mount or a return to the app reuses the cached answer.
  return queryOptions({
    queryKey: queries.banners(language, appVersion, buildNumber),
    queryFn: () => fetchBanners({ version: appVersion, buildNumber, platform: isIos ? 'ios' : 'android', language }),
    staleTime: 300_000,
    refetchOnMount: true,
    refetchOnWindowFocus: true,
  });
}

/** What the maker advertises, unless the user is done with it. */
export function useBanners(): Banners | null {
  const hidden = useHiddenBanners();
  const { data } = useQuery(bannersQuery(currentLanguage()));
  if (!data) return null;
  // `{ product: null }` stands for a hidden product, while null above covers a request under way,
  // a failed first one and a service without banners.
  return data.product && hidden.includes(data.product.id) ? { product: null } : data;
}

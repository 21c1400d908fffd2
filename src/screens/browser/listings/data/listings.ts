import { z } from 'zod';
import { readableItems, textOf } from '@/core/service/schemas';
import { getFromService } from '@/core/service/serviceApi';

const optionalText = z.string().nullish();

const browserListingCodec = z.object({
  id: z.number(),
  weight: z.number().optional(),
  image_url: optionalText,
  icon_url: optionalText,
  title: optionalText,
  description: optionalText,
  /** "bannerItem" or "listItem". Others aren't shown. */
  banner_type: optionalText,
  product_url: z.string(),
  /** Both dates are in milliseconds. */
  start_date: z.number(),
  expiration_date: z.number(),
  /** These two and the category are JSON in a text. */
  regions_to_exclude: optionalText,
  regions_to_include: optionalText,
  enabled: z.boolean(),
  category: optionalText,
  is_test: z.boolean().nullish(),
});
export type SentListing = z.infer<typeof browserListingCodec>;

const browserListingsResponseCodec = z.object({ banners: readableItems(browserListingCodec) }).nullable();

const categoryCodec = z.object({
  id: z.string(),
  title: z.string().optional(),
  description: z.string().optional(),
  weight: z.union([z.number(), z.string()]).optional(),
});
export type ListingCategory = z.infer<typeof categoryCodec>;

export interface BrowserListing extends Omit<SentListing, 'category'> {
  category?: ListingCategory;
  /** From the card service's list. */
  isNuvela?: boolean;
}

const json = textOf<unknown>(JSON.parse);
const categoryText = json.pipe(categoryCodec);
const regionsText = json.pipe(z.array(z.unknown()));

const fetchList = async (path: string) => (await getFromService(path, browserListingsResponseCodec))?.banners ?? [];

export const fetchBrowserListings = () => fetchList('/quillon/banners');

export const fetchNuvelaBrowserListings = () => fetchList('/quillon/nuvela/banners');

/** The listings that hold at `now`, in milliseconds, with their categories read. */
export const processListings = (sent: readonly SentListing[], isTestnet: boolean, now: number): BrowserListing[] =>
  sent
    .filter((listing) => listing.enabled && (isTestnet || !listing.is_test))
    .filter((listing) => listing.start_date < now && now < listing.expiration_date)
    .map((listing) => ({ ...listing, category: categoryText.safeParse(listing.category).data }));

export interface RegionCodes {
  countryCode?: string;
  storeFrontCode?: string;
}

/** Whether a listing is meant for the device's country or store. A region text that is no list counts as absent. */
export const filterByStoreGeoListings =
  ({ countryCode, storeFrontCode }: RegionCodes) =>
  (listing: BrowserListing): boolean => {
    const namesUs = (text: unknown) =>
      regionsText.safeParse(text).data?.some((code) => !!code && (code === countryCode || code === storeFrontCode));
    return !namesUs(listing.regions_to_exclude) && (namesUs(listing.regions_to_include) ?? true);
  };

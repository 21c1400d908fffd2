/*
 * Turns two flat lists of listings into what the pane draws: banners in one row, and list items
 * gathered by category. Entries of the second list are marked first, since later steps and the
 * keys must tell them apart. The inputs stay as they are, because sorting is done on fresh arrays
 * only.
 */
import { t } from '@/i18n/t';
import type { BrowserListing, ListingCategory } from './listings';

export interface ListingGroup {
  id: string;
  title: string;
  description?: string;
  weight: number;
  /** The lightest first, unlike banners and groups. */
  listings: BrowserListing[];
}

const knownCategories = ['other', 'exchange', 'defi', 'nft', 'games', 'social', 'utils', 'services'] as const;
const OTHERS = 'others';
const COLUMN_LENGTH = 3;

const lightestFirst = (a: { weight?: number }, b: { weight?: number }) => (a.weight ?? 0) - (b.weight ?? 0);
const heaviestFirst: typeof lightestFirst = (a, b) => lightestFirst(b, a);

/** What the pane "For you" shows, in its order. */
export function arrangeListings(own: readonly BrowserListing[], ofNuvela: readonly BrowserListing[]) {
  const marked = ofNuvela.map((listing) => ({ ...listing, isNuvela: true }));
  const isBanner = (listing: BrowserListing) => listing.banner_type === 'bannerItem';
  // Marked banners lead in the order they came, ahead of the others however heavy those are.
  // Listings with another `banner_type` are dropped.
  return {
    banners: [...marked.filter(isBanner), ...own.filter(isBanner).sort(heaviestFirst)],
    groups: groupsOf([...own, ...marked].filter((listing) => listing.banner_type === 'listItem')),
  };
}

function groupsOf(listings: readonly BrowserListing[]): ListingGroup[] {
  const groups = new Map<string, ListingGroup>();
  for (const listing of listings) {
    const category = listing.category ?? { id: OTHERS };
    const group = groups.get(category.id) ?? emptyGroup(category);
    // Skips this listing alone. A later one of the same category may carry a title, and then its
    // title, description and weight make the group.
    if (!group) continue;
    group.listings.push(listing);
    groups.set(group.id, group);
  }
  // The sort is stable, so at equal weight own listings stay ahead of marked ones.
  for (const group of groups.values()) group.listings.sort(lightestFirst);
  return [...groups.values()].sort(heaviestFirst);
}

/** Null for a category without a title. */
function emptyGroup({ id, title: ownTitle, description, weight }: ListingCategory): ListingGroup | null {
  // A weight of -1 puts this group behind those that have no weight and count as 0.
  if (id === OTHERS) return { id, title: t('browser.listings.categories.other'), weight: -1, listings: [] };
  const known = knownCategories.find((name) => name === id);
  const title = known ? t(`browser.listings.categories.${known}`) : ownTitle;
  // A weight that is missing or isn't a number becomes 0, as NaN would upset the sort.
  return title ? { id, title, description, weight: Number(weight) || 0, listings: [] } : null;
}

/**
 * Seven listings give columns of 3, 3 and 1; none give no column.
 */
export const columnsOf = ({ listings }: ListingGroup): BrowserListing[][] =>
  Array.from({ length: Math.ceil(listings.length / COLUMN_LENGTH) }, (_, column) =>
    listings.slice(column * COLUMN_LENGTH, (column + 1) * COLUMN_LENGTH),
  );

/** The two lists number their entries each by itself. */
export const listingKey = ({ id, isNuvela }: BrowserListing): string => (isNuvela ? `nuvela-${id}` : `${id}`);

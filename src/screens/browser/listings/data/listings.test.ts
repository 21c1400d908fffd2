/*
 * Follows a listing from the service's answer to the screen: it is parsed, checked for its dates
 * and flags, matched to a country or store, arranged into banners and groups, and stepped through
 * by the carousel. Apart from the first test, which stubs `fetch`, the tests call plain functions
 * with changed copies of one valid listing. Time is a number handed in or a test clock moved by
 * hand, so nothing waits for real seconds.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { testClock } from '@/testing/testClock';
import { arrangeListings, columnsOf } from './arrangeListings';
import { cardAt, createAutoAdvance } from './autoAdvance';
import {
  type BrowserListing,
  fetchBrowserListings,
  filterByStoreGeoListings,
  processListings,
  type SentListing,
} from './listings';

afterEach(() => void vi.unstubAllGlobals());

const now = 1_800_000_000_000;
/**
 * Both dates lie one millisecond from `now`, so moving either of them by 1 is enough to make the
 * listing invalid.
 */
const plain = { id: 1, product_url: 'https://a.test', enabled: true, start_date: now - 1, expiration_date: now + 1 };

test('one bad listing is left out, and what is no list raises', async () => {
  const answer = (status: number, body: unknown) => {
    vi.stubGlobal('fetch', async () => Response.json(body, { status }));
    return fetchBrowserListings();
  };
  // `{ id: 2 }` lacks its address, flag and dates. It is dropped alone, while an answer without
  // `banners` rejects as a whole.
  expect(await answer(200, { banners: [plain, { id: 2 }] })).toEqual([plain]);
  await expect(answer(200, {})).rejects.toThrow('Invalid');
  await expect(answer(500, { banners: [plain] })).rejects.toThrow('500');
});

test.each<[Partial<SentListing>, mainnet: boolean, testnet: boolean]>([
  [{}, true, true],
  [{ is_test: true }, false, true],
  [{ enabled: false }, false, false],
  [{ start_date: now }, false, false],
  [{ expiration_date: now }, false, false],
  [{ start_date: now / 1000 - 60, expiration_date: now / 1000 + 60 }, false, false],
])('validity of %o', (changes, ...shown) => {
  // Both comparisons are strict, so a listing that starts or ends exactly at `now` is hidden.
  // Dates in seconds fail too: now / 1000 + 60 is 1,800,000,060, which as milliseconds is long
  // past.
  const isShown = (isTestnet: boolean) => processListings([{ ...plain, ...changes }], isTestnet, now).length === 1;
  expect([isShown(false), isShown(true)]).toEqual(shown);
});

test('a category that cannot be read is none', () => {
  // In turn: a good category, one without its id, a text that isn't JSON, and null. All four
  // listings must come out, as a bad category doesn't cost the listing its place.
  const sent = ['{"id":"nft","weight":"5"}', '{"title":"No id"}', 'nft', null].map((category) => ({
    ...plain,
    category,
  }));
  const categories = processListings(sent, false, now).map(({ category }) => category);
  expect(categories).toEqual([{ id: 'nft', weight: '5' }, undefined, undefined, undefined]);
});

test.each([
  [null, null, true],
  ['["DE"]', null, false],
  ['["USA"]', null, false],
  ['["FR"]', '["DE"]', true],
  [null, '["USA"]', true],
  [null, '["FR"]', false],
  [null, '[]', false],
  ['["DE"]', '["USA"]', false],
  ['DE', 'FR', true],
  ['"DE"', '{"FR":1}', true],
])('in Germany with the US store: without %s, only in %s', (regions_to_exclude, regions_to_include, isShown) => {
  // "DE" can match as the country and "USA" as the store. An exclusion wins over an inclusion.
  // `[]` is a list that names nobody, so it hides the listing, while "FR" or `{"FR":1}` is no list
  // and is ignored.
  const isMeant = filterByStoreGeoListings({ countryCode: 'DE', storeFrontCode: 'USA' });
  expect(isMeant({ ...plain, regions_to_exclude, regions_to_include })).toBe(isShown);
});

const banner = (id: number, weight?: number): BrowserListing => ({ ...plain, id, weight, banner_type: 'bannerItem' });
const item = (id: number, category?: BrowserListing['category'], weight?: number): BrowserListing => ({
  ...banner(id, weight),
  banner_type: 'listItem',
  category,
});
const idsOf = (listings: BrowserListing[]) => listings.map(({ id, isNuvela }) => (isNuvela ? `card ${id}` : id));

test("the card service's banners come first as they are, then the heaviest", () => {
  const own = [banner(1), banner(2, 3), banner(3, 0), item(4), { ...plain, banner_type: 'popup' }];
  // Card 2 weighs 9 and still stays behind card 1. Among the own banners 3 leads, and no weight
  // counts like 0, so 1 and 3 keep their order. The popup and the list item are no banners.
  expect(idsOf(arrangeListings(own, [banner(1), banner(2, 9)]).banners)).toEqual(['card 1', 'card 2', 2, 1, 3]);
});

test('groups stand heaviest first, and their items lightest first', () => {
  const own = [
    item(1),
    item(2, { id: 'chess' }),
    item(3, { id: 'other', title: 'Not this', weight: 'heavy' }),
    item(4, { id: 'games', weight: 5 }, 2),
    item(5, { id: 'chess', title: 'Chess', weight: '5' }),
    item(6, { id: 'games', weight: 1 }),
    item(7, { id: 'others', title: 'Not this', weight: 9 }),
    item(8, { id: 'defi', weight: '10' }),
    item(9, { id: 'chess' }),
    item(10, { id: 'games' }, 1),
    banner(11),
  ];
  // Weights sent as text count as numbers: "10" puts DeFi above the 5 of Chess, though as text it
  // would sort below. Items without a weight stand before those with 1 or 2. Four games make a
  // column of three and a second of one. The unknown id "others" joins the items without a
  // category at the end, whatever its weight.
  const { groups } = arrangeListings(own, [item(1, { id: 'games' }), item(2)]);
  expect(groups.map((group) => [group.title, ...columnsOf(group).map(idsOf)])).toEqual([
    ['DeFi', [8]],
    ['Games', [6, 'card 1', 10], [4]],
    ['Chess', [5, 9]],
    ['Other', [3]],
    ['Other', [1, 7, 'card 2']],
  ]);
});

test('the carousel moves on 3 seconds after each change of its card, unless it is held or at rest', () => {
  const { after, pass } = testClock();
  const carousel = createAutoAdvance(after);
  const moves: number[] = [];
  const rest = carousel.start(3, (index) => moves.push(index));
  const scrollTo = (offset: number) => carousel.setIndex(cardAt(offset, 300));

  pass(2999);
  // At 63 of a card's 300 the first card is still the current one, so the running 3 seconds aren't
  // started anew and end 1 ms later.
  scrollTo(63);
  pass(1);
  expect(moves).toEqual([1]);
  pass(3000);
  // A move is just a request to scroll. Until a new card is reported no further move follows, so
  // there is still a single 1 after 3 more seconds.
  expect(moves.splice(0)).toEqual([1]);

  scrollTo(64);
  pass(2000);
  // The third card comes 2 seconds after the second and restarts the wait. From the last of three
  // cards the next move goes round to 0.
  scrollTo(600);
  pass(2999);
  expect(moves).toEqual([]);
  pass(1);
  expect(moves).toEqual([0]);

  scrollTo(0);
  carousel.beginDrag();
  pass(3000);
  // Letting go doesn't start the wait again by itself; that takes a change of card. After `rest`
  // even such a change starts nothing.
  carousel.endDrag();
  pass(9000);
  scrollTo(300);
  rest();
  scrollTo(0);
  pass(9000);
  expect(moves).toEqual([0]);

  // With one card the next is the same one, so a single move to 0 is asked for and then nothing
  // more.
  carousel.start(1, (index) => moves.push(index));
  pass(3000);
  pass(3000);
  expect(moves).toEqual([0, 0]);
});

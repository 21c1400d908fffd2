/*
 * Checks how answers of the catalogue become app data and statistics, and when the query cache
 * saves a request. Each test queues its answers in a stubbed `fetch`, which also notes the app
 * address that each request carried. The length of that record shows how many requests were really
 * made.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { extensionStatsQuery } from '@/screens/browser/data/useExtensionStats';
import { postExtensionReview } from '@/screens/browser/extensions/data/reviews';
import { queryClient } from '../cache/queryClient';
import { fetchAppData, fetchExtensionStats } from './catalogue';
import { getAppData } from './useAppData';

afterEach(() => {
  // The tests share one `url`, so a cached answer would otherwise spare the next test its request.
  queryClient.clear();
  vi.unstubAllGlobals();
});

const url = 'https://notes.test/?a=b c';
const notes = { title: 'Notes', url, color: null, description: null, image: null, originalImage: null };

/** Gives these answers in turn, and the `url` that each request named. */
function service(...answers: [status: number, body?: unknown][]) {
  const asked: unknown[] = [];
  vi.stubGlobal('fetch', async (request: string) => {
    // The count of earlier requests picks the answer, so it is read before the push. One request
    // too many finds no answer and fails.
    const [status, body] = answers[asked.length]!;
    asked.push(new URL(request).searchParams.get('url'));
    return new Response(body === undefined ? null : JSON.stringify(body), { status });
  });
  return asked;
}

test('an app that was unknown is asked for again, a known one is not', async () => {
  const asked = service([204], [200, { title: 'No more than that' }], [500], [200, '<html>'], [200, notes]);
  expect(await getAppData(url)).toBeNull();
  expect(await getAppData(url)).toBeNull();
  await expect(getAppData(url)).rejects.toThrow('500');
  await expect(getAppData(url)).rejects.toThrow('Invalid response data');
  // Six calls use up five answers: the last one comes from the cache.
  expect([await getAppData(url), await getAppData(url)]).toEqual([notes, notes]);
  // Parsing the link turned its space into %20. The statistics below send the link as it was
  // given, with the space.
  expect(asked).toEqual(Array(5).fill('https://notes.test/?a=b%20c'));
});

test('what is no address is not asked for', async () => {
  const asked = service();
  expect([await fetchAppData('notes'), asked]).toEqual([null, []]);
});

const counts = { url, reportsSummary: { spam: 0, scam: 0, bug: 1, offense: 0 }, rating: 4, reviewsCount: 1 };

test('statistics stay until a review is posted', async () => {
  const rated = (rating: number) => ({ extension: { ...counts, metadata: null, rating } });
  // The second reading needs no answer of its own. The post takes the middle one, and the reading
  // after it asks again.
  service([200, rated(4)], [200, { review: null }], [200, rated(3)]);
  const rating = async () => (await queryClient.fetchQuery(extensionStatsQuery(url))).rating;
  expect([await rating(), await rating()]).toEqual([4, 4]);
  await postExtensionReview(url, { rating: 2, address: 'EQ', comment: null });
  expect(await rating()).toBe(3);
});

test('statistics need the field `extension` in their metadata, and end with a refusal', async () => {
  const whole = { ...counts, metadata: { ...notes, extension: null } };
  const asked = service(
    [200, { extension: whole }],
    [200, { extension: { ...counts, metadata: notes } }],
    [503],
    [404],
  );
  expect(await fetchExtensionStats(url)).toEqual(whole);
  await expect(fetchExtensionStats(url)).rejects.toThrow('Error fetching extension');
  // The 503 is tried again and the 404 is not, which makes four requests in all. Without a delay
  // of 0 the test would wait between the two.
  await expect(queryClient.fetchQuery({ ...extensionStatsQuery(url), retryDelay: 0 })).rejects.toThrow('404');
  expect(asked).toEqual(Array(4).fill(url));
});

/*
 * Checks how an answer with prices is read and how it is joined with the one before. `fetch` is
 * replaced by a stub with prepared answers: most cases call `fetchPrice` directly, the last goes
 * through the query and its cache.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { fetchOnce } from '../cache/queryClient';
import { fetchPrice, priceQuery } from './PriceLoader';

afterEach(() => {
  vi.unstubAllGlobals();
});

const readPrices = (text: string) => {
  vi.stubGlobal('fetch', async () => new Response(text));
  return fetchPrice();
};

/**
 * The result when nothing usable was sent: 0 for each price and no rates. The cases below override
 * parts of it.
 */
const none = { price: { usd: 0 }, solanaPrice: { usd: 0 }, usdyPrice: { usd: 0 }, xaut0Price: { usd: 0 }, rates: {} };

// A bad field is dropped alone: `GBP` goes and `EUR` stays. `1e999` is valid JSON but is parsed as
// `Infinity`.
test.each([
  ['{"price":{"usd":2.5},"rates":{"USD":1},"more":1}', { price: { usd: 2.5 }, rates: { USD: 1 } }],
  ['{"price":{"usd":"2.5"},"solanaPrice":{"usd":150}}', { solanaPrice: { usd: 150 } }],
  [
    '{"price":{"usd":-1},"solanaPrice":{"usd":1e21},"usdyPrice":{"usd":1e999},"xaut0Price":{"usd":9}}',
    { xaut0Price: { usd: 9 } },
  ],
  [
    '{"price":{"usd":2},"xaut0Price":null,"rates":{"EUR":0.9,"GBP":-1,"JPY":1e30,"CHF":null}}',
    { price: { usd: 2 }, rates: { EUR: 0.9 } },
  ],
  ['{"price":{"usd":2.5},"rates":[1]}', { price: { usd: 2.5 } }],
])('of %s, what is no price counts as missing', async (text, prices) => {
  expect(await readPrices(text)).toEqual({ ...none, ...prices });
});

test('an answer that is no price document leaves the last prices in force', async () => {
  // `{}` and the error are valid objects without a single price, and are refused instead of being
  // read as all zeros.
  for (const text of ['', '[]', 'null', '<html>', '{}', '{"error":"busy"}'])
    await expect(readPrices(text), text).rejects.toThrow('Invalid prices');
});

test('a price that is missing keeps its last value', async () => {
  // The second answer lacks the Solana price and `GBP`, so 150 and 0.8 stay, while `EUR` falls
  // from 0.9 to 0.7.
  const answers = [
    { price: { usd: 2 }, solanaPrice: { usd: 150 }, rates: { EUR: 0.9, GBP: 0.8 } },
    { price: { usd: 3 }, rates: { EUR: 0.7 } },
  ];
  vi.stubGlobal('fetch', async () => Response.json(answers.shift()));
  await fetchOnce(priceQuery);
  const prices = { price: { usd: 3 }, solanaPrice: { usd: 150 }, rates: { EUR: 0.7, GBP: 0.8 } };
  // With a stale time of 0 the cached answer does not count as fresh, so the second one is
  // fetched.
  expect(await fetchOnce({ ...priceQuery, staleTime: 0 })).toEqual({ ...none, ...prices });
});

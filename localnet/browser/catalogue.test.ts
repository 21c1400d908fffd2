/*
 * Posts reviews and reports of one web app to a local service, then reads the catalogue to see
 * that the accepted ones alone are counted.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { people } from '../people';
import { type Localnet, startLocalnet } from '../start';

let localnet: Localnet;
beforeAll(async () => {
  localnet = await startLocalnet({ port: 0, seeded: false, pace: 0 });
});
afterAll(() => localnet.close());

const url = 'https://chess.test';
const alice = people.alice.wallet.address;
const comment = { text: 'Cheats', images: [] };

async function post(path: string, input: object): Promise<number> {
  // `input` comes last, so a case can replace the address or the comment.
  const body = JSON.stringify({ url, input: { address: alice.toString(), comment, ...input } });
  return (await fetch(`${localnet.urls.service}/apps/${path}`, { method: 'POST', body })).status;
}

test('the statistics count one review for each address, and nothing that was refused', async () => {
  // Each post is awaited before the next starts, so the order is fixed. Alice's second review
  // names her address in another form and replaces her first: (5 + 2) / 2 gives the 3.5 below,
  // from two reviews.
  const statuses = [
    await post('reviews', { rating: 1 }),
    await post('reviews', { rating: 5, address: alice.toString({ bounceable: false }) }),
    await post('reviews', { rating: 2, address: people.boris.wallet.address.toString() }),
    await post('reports', { type: 'scam' }),
    await post('reviews', { rating: 6 }),
    await post('reports', { type: 'boring' }),
    await post('reports', { type: 'bug', comment: { ...comment, text: '' } }),
  ];
  expect(statuses).toEqual([200, 200, 200, 200, 400, 400, 400]);

  const answer = await fetch(`${localnet.urls.service}/apps/catalog?url=${encodeURIComponent(url)}`);
  // `bug` stays at 0, since the report of that type had an empty text and was refused.
  const reportsSummary = { spam: 0, scam: 1, bug: 0, offense: 0 };
  expect(await answer.json()).toEqual({
    extension: { url, metadata: null, reportsSummary, rating: 3.5, reviewsCount: 2 },
  });
});

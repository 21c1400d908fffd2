/*
 * Answers a request for a token's id with a description for people and a market record, both
 * filled from a small fixed table. Only the price and the texts differ between tokens; supply,
 * volume and changes are the same for each.
 */
import { z } from 'zod';
import { readBody } from '../requests';
import { type Call, Refusal } from '../service';

/**
 * Keys are strings, as the request sends them; the answer gives the id back as a number. Prices
 * are in US dollars.
 */
const tokens = new Map([
  [
    '29256',
    {
      name: 'US Dollar Yield',
      symbol: 'USDY',
      price: 1.08,
      about: 'A token backed by short-term US treasury bills. What they earn raises its price a little every day.',
      facts: { Backing: 'Treasury bills and bank deposits', Yield: 'About 4% a year' },
    },
  ],
  [
    '37082',
    {
      name: 'Gold',
      symbol: 'XAUt0',
      price: 2650,
      about: 'One token stands for one troy ounce of gold in a vault.',
      facts: { Backing: 'Gold bars' },
    },
  ],
]);

/**
 * Stands for both the circulating and the total supply, so the two market caps are equal: 2,650 *
 * 1,000,000 = 2,650,000,000 for gold.
 */
const SUPPLY = 1_000_000;

/** The description and the market record of a token, by the market's id. */
export function tokenInfo(call: Call<unknown>) {
  const { id } = readBody(z.object({ id: z.string() }), call);
  const token = tokens.get(id);
  if (!token) throw new Refusal(404, 'There is no such token');
  const { name, symbol, price, about, facts } = token;
  // The world counts seconds and `Date` takes milliseconds. The record thus follows the localnet's
  // clock, even when that is moved.
  const last_updated = new Date(call.world.now() * 1000).toISOString();
  // The facts keep the order of the table, and the link comes last.
  const items = [
    ...Object.entries(facts).map(([title, value]) => ({ type: 'text', title, value })),
    { type: 'link', title: 'Terms', url: `${call.origin}/legal/terms` },
  ];
  const changes = { percent_change_1h: 0, percent_change_24h: 0.01, percent_change_7d: 0.08, percent_change_30d: 0.33 };
  const worth = { market_cap: price * SUPPLY, market_cap_dominance: 0, fully_diluted_market_cap: price * SUPPLY };
  return {
    description: { title: name, description: about, items },
    data: {
      _id: Number(id),
      name,
      symbol,
      slug: symbol.toLowerCase(),
      is_active: 1,
      is_fiat: 0,
      cmc_rank: 100,
      num_market_pairs: 12,
      circulating_supply: SUPPLY,
      total_supply: SUPPLY,
      date_added: '2024-02-01T00:00:00.000Z',
      tags: [],
      last_updated,
      quote: { USD: { price, volume_24h: 250_000, volume_change_24h: 0, ...worth, ...changes, last_updated } },
    },
  };
}

/*
 * Asks for the same contract several times while the clock is moved by hand, and tells from the
 * answers which calls reached the service.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { Address } from '@/ton/address';
import { fetchOnce } from '../cache/queryClient';
import { contractInfoQuery } from './contractInfo';

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test('an address without a contract is asked about again later, one with a contract is not', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const card = { name: 'Card', kind: 'card' };
  const answers = [null, card];
  vi.stubGlobal('fetch', async () => Response.json(answers.shift()));
  const seen: unknown[] = [];
  // Asks at 0, 3, 6 and 9 minutes. The null of minute 0 still holds at 3, as unknown stays fresh
  // for 5 minutes; at 6 it is stale and the card arrives, which then never goes stale.
  for (let minute = 0; minute < 12; minute += 3) {
    seen.push(await fetchOnce(contractInfoQuery(new Address(0, new Uint8Array(32)), { isTestnet: false })));
    vi.setSystemTime(Date.now() + 3 * 60_000);
  }
  expect(seen).toEqual([null, null, card, card]);
});

/*
 * Checks the notice text of a payment to one recipient and of batches. `paymentText` reads more
 * than its arguments: the history of address forms and the cached currency hints. Each test
 * therefore fills the one it needs and clears it when finished, or the next test would read it.
 */
import { expect, onTestFinished, test } from 'vitest';
import { setAddressFormatsHistory } from '@/core/preferences/addressFormats';
import { queryClient } from '@/sync/cache/queryClient';
import { extraCurrencyHintsQuery } from '@/sync/jettons/hints';
import type { PendingTransactionBody } from '@/sync/transfers/pendingRecords';
import { Address } from '@/ton/address';
import { paymentText } from './paymentText';

const network = { isTestnet: false };
const address = Address.parse('EQBy8-yZ2P-WKEmWqm52PTlWYlKk43kqPvO_55oI4LQfaaAR');

test('the recipient reads as on the confirmation: in the form that the user entered', () => {
  // Nobody knows yet what a new account is, so it is recorded as one that may send back what it refuses.
  const record = { amount: -1_000_000_000n, address, bounceable: true, body: null };
  // Called twice with the same record, so only the history can change the result: without an entry
  // the record's `bounceable: true` gives EQ..., and the entry with false then overrides it and
  // gives UQ...
  const read = () => paymentText(record, network, address);

  expect(read()).toBe('1 REZA to EQBy...aaAR');
  onTestFinished(() => setAddressFormatsHistory({}));
  setAddressFormatsHistory({ [address.toString()]: { lastUsedBounceableFormat: false } });
  expect(read()).toBe('1 REZA to UQBy...af3U');
});

/**
 * With two decimals, 700n reads as 7.
 */
const beans = (amount: bigint) => ({ master: address, symbol: 'BEAN', decimals: 2, amount });

// A body without amounts falls back to the record's own: 200,000,000 nanotons read as 0.2. Of five
// tokens three are named and '...' stands for the rest, while the coins still follow.
test.each<[string, PendingTransactionBody]>([
  ['0.2_REZA', { type: 'batch' }],
  ['7_BEAN', { type: 'batch', tokens: [beans(700n)], coins: 0n }],
  [
    '1_BEAN + 12',
    { type: 'batch', tokens: [beans(100n), { master: address, symbol: '', decimals: 0, amount: 12n }], coins: 0n },
  ],
  [
    '1_BEAN + 2_BEAN + 3_BEAN + ... + 5_000_REZA',
    { type: 'batch', tokens: [100n, 200n, 300n, 400n, 500n].map(beans), coins: 5_000_000_000_000n },
  ],
  ['5_TALER + 7_base_units_(#101)', { type: 'batch', tokens: [], coins: 0n, extraCurrency: { 100: 500n, 101: 7n } }],
])('a batch of %s', (paid, body) => {
  // Only currency 100 has a hint, so 500 reads as 5 with its symbol, and 101 is told in base units
  // with its id.
  const taler = { preview: { id: 100, symbol: 'TALER', decimals: 2 }, amount: '500' };
  queryClient.setQueryData(extraCurrencyHintsQuery(address, network).queryKey, [taler]);
  onTestFinished(() => queryClient.clear());
  const text = paymentText({ amount: -200_000_000n, address: null, body }, network, address);
  // Underscores show the no-break spaces: an ordinary space inside an amount would fail here.
  expect(text.replaceAll('\u00a0', '_')).toBe(`Batch: ${paid}`);
});

import { expect, onTestFinished, test } from 'vitest';
import { setAddressFormatsHistory } from '@/core/preferences/addressFormats';
import { Address } from '@/ton/address';
import { paymentText } from './paymentText';

test('the recipient reads as on the confirmation: in the form that the user entered', () => {
  const address = Address.parse('EQBy8-yZ2P-WKEmWqm52PTlWYlKk43kqPvO_55oI4LQfaaAR');
  // Nobody knows yet what a new account is, so it is recorded as one that may send back what it refuses.
  const record = { amount: -1_000_000_000n, address, bounceable: true, body: null };
  const read = () => paymentText(record, { isTestnet: false });

  expect(read()).toBe('1 REZA to EQBy...aaAR');
  onTestFinished(() => setAddressFormatsHistory({}));
  setAddressFormatsHistory({ [address.toString()]: { lastUsedBounceableFormat: false } });
  expect(read()).toBe('1 REZA to UQBy...af3U');
});

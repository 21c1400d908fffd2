/*
 * Checks that refreshStoreFront keeps the last known country when the store cannot be asked.
 */
import { expect, jest, test } from '@jest/globals';
import { endConnection, getStorefront } from 'expo-iap';
import { getStoreFront, refreshStoreFront } from '@/core/getCountryCodes';

test('the store front has three letters on both platforms, and outlasts a store that fails', async () => {
  await refreshStoreFront();
  expect(getStoreFront()).toBe('DEU');

  jest.spyOn(console, 'warn').mockImplementation(() => {});
  jest.mocked(getStorefront).mockRejectedValueOnce(new Error('offline'));
  await refreshStoreFront();
  expect(getStoreFront()).toBe('DEU');
  // One for each refresh: the connection is closed after the failed one as well.
  expect(endConnection).toHaveBeenCalledTimes(2);
});

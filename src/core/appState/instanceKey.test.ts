/*
 * A stored seed that doesn't have the needed length is replaced once: both calls agree because the
 * first stores its 32 bytes.
 */
import { expect, test } from 'vitest';
import { storage } from '../stores/storage';
import { getAppInstanceKeyPair } from './instanceKey';

test.each(['no Base64!', 'AAAA'])('the damaged seed %j is replaced by one that lasts', async (damaged) => {
  storage.set('app_instance_key', damaged);
  expect(await getAppInstanceKeyPair()).toEqual(await getAppInstanceKeyPair());
  expect(storage.getBytes('app_instance_key')).toHaveLength(32);
});

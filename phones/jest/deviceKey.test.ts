/*
 * Makes the secure store fail first at reading and then at writing, and checks that getDeviceKey
 * passes on each error, then makes one key and keeps to it.
 */
import { expect, jest, test } from '@jest/globals';
import { AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY, getItem, setItem } from 'expo-secure-store';
import { getDeviceKey } from '@/platform/deviceKey';
import { toHex } from '@/ton/bytes';

test('the device key is made once, and never while the secure store is locked or refuses it', () => {
  const fail = () => {
    throw new Error('Locked');
  };
  jest.mocked(getItem).mockImplementationOnce(fail);
  // A failed read must not pass for a missing key, or a new key would overwrite the one in use.
  expect(getDeviceKey).toThrow('Locked');
  expect(setItem).not.toHaveBeenCalled();
  // Now the read finds nothing and the write fails, so a key that could not be kept must not be
  // handed out.
  jest.mocked(setItem).mockImplementationOnce(fail);
  expect(getDeviceKey).toThrow('Locked');

  const key = toHex(getDeviceKey());
  expect(toHex(getDeviceKey())).toBe(key);
  expect(setItem).toHaveBeenLastCalledWith('device-key', key, {
    keychainAccessible: AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY,
  });
});

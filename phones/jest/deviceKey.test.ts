import { expect, jest, test } from '@jest/globals';
import { getItem, setItem } from 'expo-secure-store';
import { getDeviceKey } from '@/platform/deviceKey';
import { toHex } from '@/ton/bytes';

test('the device key is made once, and never while the secure store is locked or refuses it', () => {
  const fail = () => {
    throw new Error('Locked');
  };
  jest.mocked(getItem).mockImplementationOnce(fail);
  expect(getDeviceKey).toThrow('Locked');
  expect(setItem).not.toHaveBeenCalled();
  jest.mocked(setItem).mockImplementationOnce(fail);
  expect(getDeviceKey).toThrow('Locked');

  const key = toHex(getDeviceKey());
  expect(toHex(getDeviceKey())).toBe(key);
  expect(setItem).toHaveBeenLastCalledWith('device-key', key, { keychainAccessible: 'afterFirstUnlock' });
});

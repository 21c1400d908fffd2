import { expect, jest, test } from '@jest/globals';
import { setItemAsync } from 'expo-secure-store';
import { writeVault } from '@/platform/vault';

// What its Android half says of each end of the prompt. Behind it stands the system's own text, in any language.
test.each([
  ['User canceled the authentication', 'cancelled'],
  ['Timeout', 'cancelled'],
  ['Unknown error (code: 5)', 'cancelled'],
  ['Lockout', 'lockedOut'],
  ['Hardware unavailable', 'failed'],
])('"%s": %s', async (text, outcome) => {
  jest.mocked(setItemAsync).mockRejectedValueOnce(new Error(`Could not authenticate the user: ${text}. Text`));
  expect((await writeVault('key', 'value')).outcome).toBe(outcome);
});

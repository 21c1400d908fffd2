import { expect, jest, test } from '@jest/globals';
import { confirmOwner } from '@/platform/deviceAuth';

const mockAuthenticate = jest.fn<() => Promise<object>>();
jest.mock('expo-local-authentication', () => ({
  ...jest.requireActual<object>('expo-local-authentication'),
  authenticateAsync: () => mockAuthenticate(),
}));

// Else a wallet that an earlier release kept on such a phone would never open again.
test('a phone without a passcode has nobody to ask, whatever the system calls that', async () => {
  const answers = [];
  for (const error of ['not_enrolled', 'passcode_not_set', 'user_cancel']) {
    mockAuthenticate.mockResolvedValueOnce({ success: false, error });
    answers.push(await confirmOwner());
  }
  expect(answers).toEqual(['notEnrolled', 'notEnrolled', 'refused']);
});

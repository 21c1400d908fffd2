/*
 * Runs the iPhone branch of the owner check with a mocked enrolled level: a passcode identifies
 * the owner, yet is not offered as a guard for the key.
 */
import { expect, test, vi } from 'vitest';
import { getEnrolledLevel } from '@/platform/deviceAuth';
import { getDeviceEncryption, getOwnerCheck } from './deviceEncryption';

vi.mock('@/platform/os', () => ({ isAndroid: false }));
// Only the level is mocked.
vi.mock('@/platform/deviceAuth', async (original) => ({ ...(await original<object>()), getEnrolledLevel: vi.fn() }));

test.each([
  ['none', 'none', 'none'],
  ['passcode', 'passcode', 'none'],
  ['biometric', 'fingerprint', 'fingerprint'],
] as const)('an iPhone with %s enrolled knows its owner by %s, and offers %s', async (level, check, offer) => {
  vi.mocked(getEnrolledLevel).mockResolvedValue(level);
  expect([await getOwnerCheck(), await getDeviceEncryption()]).toEqual([check, offer]);
});

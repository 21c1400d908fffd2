/*
 * Checks the verdicts of the biometrics triage against a table of made-up devices, so no real
 * sensor or prompt is involved. Each device is an object of canned answers, built by spreading a
 * base one and replacing what differs. The table test runs four cases per device and compares them
 * with its row in order; the last test covers errors that don't come from the vault.
 */
import { expect, test } from 'vitest';
import { PasscodeState } from '@/core/secrets/securityState';
import type { FacePermission } from '@/platform/deviceAuth';
import { VaultError } from './appKey';
import { checkBiometricsPermissions } from './biometricsTriage';
import { SecureFailedLoadKeysError } from './walletKeys';

/**
 * The triage keeps this type to itself, so it is read off the third parameter. `NonNullable`
 * removes the `undefined` that the default value adds.
 */
type Device = NonNullable<Parameters<typeof checkBiometricsPermissions>[2]>;

const android: Device = {
  isIos: false,
  loadKeyStorageType: () => 'secure-store',
  getAuthenticationKinds: async () => ['fingerprint'],
  getEnrolledLevel: async () => 'biometric',
  getFacePermission: async () => 'unavailable',
  requestFacePermission: async () => 'unavailable',
};
/**
 * `answer` is what the permission request returns. It matters only for 'denied', the one state in
 * which the triage asks.
 */
const iphone = (permission: FacePermission, answer: FacePermission = 'blocked'): Device => ({
  ...android,
  isIos: true,
  getAuthenticationKinds: async () => ['face'],
  getFacePermission: async () => permission,
  requestFacePermission: async () => answer,
});

/**
 * `satisfies` keeps the names as literal keys, so a row of the table can't name a device that
 * isn't here.
 */
const devices = {
  Android: android,
  'Android without biometrics': { ...android, getEnrolledLevel: async () => 'passcode' },
  'old key store': { ...android, loadKeyStorageType: () => 'key-store' },
  'old plain copy': { ...android, loadKeyStorageType: () => 'local-authentication' },
  'Touch ID': { ...iphone('unavailable'), getAuthenticationKinds: async () => ['fingerprint'] },
  'iPhone with neither': { ...iphone('unavailable'), getAuthenticationKinds: async () => [] },
  'Face ID': iphone('granted'),
  'Face ID, refused for good': iphone('blocked'),
  'Face ID, limited': iphone('limited'),
  'Face ID, refused now': iphone('denied'),
  'Face ID, allowed now': iphone('denied', 'granted'),
} satisfies Record<string, Device>;

// With a passcode, then without one; first for a key that is gone, then for one that only wasn't given.
test.each<[keyof typeof devices, ...string[]]>([
  ['Android', 'setup-again', 'corrupted', 'cooldown', 'cooldown'],
  ['Android without biometrics', 'use-passcode', 'corrupted', 'use-passcode', 'cooldown'],
  ['old key store', 'setup-again', 'corrupted', 'cooldown', 'cooldown'],
  ['old plain copy', 'use-passcode', 'corrupted', 'use-passcode', 'cooldown'],
  ['Touch ID', 'setup-again', 'corrupted', 'cooldown', 'cooldown'],
  ['iPhone with neither', 'use-passcode', 'corrupted', 'use-passcode', 'cooldown'],
  ['Face ID', 'setup-again', 'corrupted', 'cooldown', 'cooldown'],
  ['Face ID, refused for good', 'permission-check', 'permission-check', 'permission-check', 'permission-check'],
  ['Face ID, limited', 'cooldown', 'cooldown', 'cooldown', 'cooldown'],
  ['Face ID, refused now', 'permission-check', 'permission-check', 'permission-check', 'permission-check'],
  ['Face ID, allowed now', 'cancelled', 'cancelled', 'cancelled', 'cancelled'],
])('%s', async (name, ...expected) => {
  const results: string[] = [];
  // Both outcomes of a pair must lead to the same verdict. The order of these two loops is the
  // order of the columns, so changing it means reordering every row.
  for (const outcomes of [['missing', 'invalidated'] as const, ['lockedOut', 'failed'] as const]) {
    for (const passcode of [PasscodeState.Set, PasscodeState.NotSet]) {
      const answers = await Promise.all(
        outcomes.map((outcome) =>
          checkBiometricsPermissions(passcode, new SecureFailedLoadKeysError(new VaultError(outcome)), devices[name]),
        ),
      );
      expect(answers[0]).toBe(answers[1]);
      // The prefix goes to keep the rows short: 'biometrics-cooldown' is compared as 'cooldown',
      // while 'corrupted' has none to lose.
      results.push(answers[0]!.replace('biometrics-', ''));
    }
  }
  expect(results).toEqual(expected);
});

test('a secret that does not open is no fault of the device', async () => {
  // There is no `VaultError` inside, so the verdict rests on the passcode alone.
  const failure = new SecureFailedLoadKeysError(new Error('Unable to decrypt data'));
  expect(await checkBiometricsPermissions(PasscodeState.Set, failure, android)).toBe('use-passcode');
  // A passcode state of null counts as not set.
  expect(await checkBiometricsPermissions(null, failure, android)).toBe('none');
});

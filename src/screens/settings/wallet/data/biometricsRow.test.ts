/*
 * Lays each difference over one iPhone with Face ID in use and compares the row that
 * `biometricsRow` returns with the expected one.
 */
import { expect, test } from 'vitest';
import { biometricsRow } from './biometricsRow';

const device = { kind: 'face', passcode: 'set', biometrics: 'in-use', isIos: true } as const;
const faceId = { title: 'secure.protectFaceID', icon: 'face', control: 'on' };

// The `isIos: false` cases show that the platform picks the title while the kind picks the icon: a
// face on another system keeps its icon but loses the Face ID title.
test.each([
  [{}, faceId],
  [{ biometrics: null }, faceId],
  [{ biometrics: 'dont-use' }, { ...faceId, control: 'off' }],
  [{ biometrics: 'not-set' }, { ...faceId, control: 'setUp' }],
  [{ kind: 'fingerprint' }, { title: 'secure.protectTouchID', icon: 'fingerprint', control: 'on' }],
  [{ isIos: false }, { ...faceId, title: 'secure.protectBiometrics' }],
  [
    { isIos: false, kind: 'biometric' },
    { title: 'secure.protectBiometrics', icon: 'fingerprint', control: 'on' },
  ],
  [{ kind: 'none' }, null],
  [{ kind: null }, null],
  [{ passcode: 'not-set' }, null],
] as const)('an iPhone with Face ID in use, but for %j', (difference, row) => {
  // The difference is spread last, so that its fields win over those of `device`.
  expect(biometricsRow({ ...device, ...difference })).toEqual(row);
});

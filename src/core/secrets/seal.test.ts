/*
 * Checks sealing against a known NaCl vector, then by round trip, and pins the key derived from a
 * passcode. The vector fixes the layout of sealed bytes: nonce first, then the box. A change to
 * that order or to the derivation would leave existing sealed data unreadable, and these tests
 * would fail.
 */
import { expect, test } from 'vitest';
import { fromHex, toHex } from '@/ton/bytes';
import { doDecrypt, doEncrypt, generateKeyFromPasscode } from './seal';

// The secret box of NaCl's own tests.
const key = fromHex('1b27556473e985d462cd51197a9a46c76009549eac6474f206c4ee0844f68389');
const nonce = '69696ee955b62b73cd62bda875fc73d68219e0036b7a0b37';
const message =
  'be075fc53c81f2d5cf141316ebeb0c7b5228c52a4c62cbd44b66849b64244ffce5ecbaaf33bd751a1ac728d45e6c61296cdc3c01233561f4' +
  '1db66cce314adb310e3be8250c46f06dceea3a7fa1348057e2f6556ad6b1318a024a838f21af1fde048977eb48f59ffd4924ca1c60902e52' +
  'f0a089bc76897040e082f937763848645e0705';
const box =
  'f3ffc7703f9400e52a7dfb4b3d3305d98e993b9f48681273c29650ba32fc76ce48332ea7164d96a4476fb8c531a1186ac0dfc17c98dce87b' +
  '4da7f011ec48c97271d2c20f9b928fe2270d6fb863d51738b48eeee314a7cc8ab932164548e526ae90224368517acfeabd6bb3732bc0e9da' +
  '99832b61ca01b6de56244a9e88d5f9b37973f622a43d14a6599b1f654cb45a74e355a5';

test('opens what NaCl sealed, and nothing that was changed', () => {
  expect(toHex(doDecrypt(key, fromHex(nonce + box)))).toBe(message);
  // Turns the first byte after the nonce from f3 to f2, which is enough for the tag to mismatch.
  const changed = fromHex(`${nonce}f2${box.slice(2)}`);
  // Twenty bytes don't even fill the 24-byte nonce; short and empty input must raise the same
  // error.
  for (const sealed of [changed, changed.subarray(0, 20), new Uint8Array()]) {
    expect(() => doDecrypt(key, sealed)).toThrow('Unable to decrypt data');
  }
});

test('draws a nonce for each sealing', () => {
  const data = fromHex(message);
  const [one, two] = [doEncrypt(key, data), doEncrypt(key, data)];
  expect(one).toHaveLength(24 + 16 + data.length);
  expect(one).not.toEqual(two);
  expect([one, two].map((sealed) => doDecrypt(key, sealed))).toEqual([data, data]);
});

test('the passcode and its salt count as text', async () => {
  // The salt goes in as 64 characters, not as the 32 bytes they spell; decoding it first would
  // give another key.
  const { key: passcodeKey } = await generateKeyFromPasscode('1234', 'ab'.repeat(32));
  expect(toHex(passcodeKey)).toBe('2c1c76d044973acc2bf39c48e6c7d05599532cd606d6e4e03f7ccac17163264b');
});

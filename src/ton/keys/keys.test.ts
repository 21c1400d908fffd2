/*
 * Checks the path from recovery phrase to signature, and key derivation along labels, mostly
 * against fixed expected values. The real PBKDF2 of the platform is passed in, so the results
 * depend on it as well. A change that breaks one of the fixed values would give existing phrases
 * other keys or signatures.
 */
import { expect, test } from 'vitest';
import { pbkdf2Sha512 } from '@/platform/pbkdf2';
import { fromHex, toBase64, toHex } from '../bytes';
import { Cell } from '../cell/Cell';
import { deriveKeyPath } from './deriveKeyPath';
import { mnemonicToKeyPair, mnemonicToSeed, mnemonicWords, newMnemonic, validateMnemonic } from './mnemonic';
import { safeSign, safeSignVerify, sign, verify } from './sign';

const phrase =
  'hospital stove relief fringe tongue always charge angry urge sentence again match ' +
  'nerve inquiry senior coconut label tumble carry category beauty bean road solution';

test('a recovery phrase opens its wallet key, which signs cells', async () => {
  const words = phrase.split(' ');
  const { publicKey, secretKey } = await mnemonicToKeyPair(words, pbkdf2Sha512);
  expect(toHex(publicKey)).toBe('f6c450a16bb1c514e22f1977e390a3025599aa1e7b00068a6aacf2119484c1bd');
  expect(secretKey.subarray(32)).toEqual(publicKey);
  const otherSeed = await mnemonicToSeed(words, 'another salt', pbkdf2Sha512);
  expect(otherSeed).toHaveLength(64);
  expect(otherSeed.subarray(0, 32)).not.toEqual(secretKey.subarray(0, 32));

  const signature = safeSign(Cell.EMPTY, secretKey);
  expect(toBase64(signature)).toBe(
    'BDWbuQ9dTPmM32/B4D1/qODx3H8/OhDFmpM3rJwxbnOZbMMImK2ehksVwei+3Ma76hIAP2jfLCrhVm2UBC53AA==',
  );
  expect(safeSignVerify(Cell.EMPTY, signature, publicKey)).toBe(true);
  // The signature covers a digest of a prefix and the cell's hash, so it must not pass for one of
  // the bare hash.
  expect(verify(Cell.EMPTY.hash(), signature, publicKey)).toBe(false);
});

test('tells recovery phrases from other words', async () => {
  const [first, second, ...rest] = phrase.split(' ') as [string, string, ...string[]];
  expect(await validateMnemonic([first, second, ...rest], pbkdf2Sha512)).toBe(true);
  // Swapped words are all still in the list, so only the derived version mark can reject them.
  // "stoves" below already fails the list.
  expect(await validateMnemonic([second, first, ...rest], pbkdf2Sha512)).toBe(false);
  expect(await validateMnemonic([first, 'stoves', ...rest], pbkdf2Sha512)).toBe(false);
});

test('draws valid phrases, and leaves the thread free meanwhile', async () => {
  let ticks = 0;
  const timer = setInterval(() => ticks++, 1);
  const tries: number[] = [];
  // Each try derives once, so wrapping the function notes at which beat of the timer each try
  // began.
  const words = await newMnemonic((...args) => {
    tries.push(ticks);
    return pbkdf2Sha512(...args);
  });
  clearInterval(timer);
  expect(words).toHaveLength(24);
  expect(words.every((word) => mnemonicWords.includes(word))).toBe(true);
  expect(await validateMnemonic(words, pbkdf2Sha512)).toBe(true);
  // At most a few tries pass between two beats of the clock.
  const perTick = Map.groupBy(tries, (tick) => tick);
  // Tries with the same tick ran without the timer getting a turn. A loop that held the thread
  // would put them all in one group.
  expect(Math.max(...[...perTick.values()].map((list) => list.length))).toBeLessThan(50);
});

test('signs with the first half of the secret key alone', () => {
  const message = Uint8Array.of(1, 2, 3);
  const signature = sign(message, new Uint8Array(64));
  const publicKey = fromHex('3b6a27bcceb6a42d62a3a8d02a6f0d73653215771de243a63ac048a18b59da29');
  expect(verify(message, signature, publicKey)).toBe(true);
  expect(verify(Uint8Array.of(1, 2, 4), signature, publicKey)).toBe(false);
  // 63 bytes fail the length check. The key of 0xff bytes below has the right length, so there the
  // library has to answer false and not throw.
  expect(verify(message, signature.subarray(1), publicKey)).toBe(false);
  expect(verify(message, signature, new Uint8Array(32).fill(0xff))).toBe(false);
});

test('derives keys along a path', () => {
  // As Python's hmac module computes them.
  const seed = Uint8Array.from({ length: 64 }, (_, i) => i);
  const key = (...path: string[]) => toHex(deriveKeyPath(seed, path));
  // An empty path gives the first 32 bytes of the root node. Each label adds one more HMAC step,
  // so the path below takes four.
  expect(key()).toBe('4d9e72455560986be1e0fdd94ef630f4f3c17cc9fbddcafa6153f8ddd4023406');
  expect(key('mainnet', 'content', 'addressbook-v1', 'sign')).toBe(
    'b2ede0758e873128c3ffcaedd7a063ec217ab0589addf1c865d88069bc187dbe',
  );
});

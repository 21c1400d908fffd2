/*
 * Checks that, once installBase64 has run, long text in either alphabet is decoded by the native
 * decoder, and that malformed text still throws.
 */
import { expect, jest, test } from '@jest/globals';
import { toByteArray } from 'react-native-quick-base64';
import { installBase64 } from '@/platform/installBase64';
import { fromBase64, toBase64, toUrlSafe } from '@/ton/bytes';

test('native code reads long Base64, and what it would let through is refused as before', () => {
  installBase64();
  // The bytes begin with 255, 254, 253, which is //79 in Base64, so the URL-safe text really
  // differs.
  const bytes = Uint8Array.from({ length: 200 }, (_, at) => 255 - at);
  const text = toBase64(bytes);
  expect([fromBase64(text), fromBase64(toUrlSafe(text))]).toEqual([bytes, bytes]);
  expect(jest.mocked(toByteArray)).toHaveBeenCalledTimes(2);

  // These 200 characters are valid by themselves, so the ending alone spoils the text.
  const long = 'AAAA'.repeat(50);
  for (const end of ['A', 'AA=', 'A===', 'AA=A', 'AA A', 'AAA\n', 'ŁAAA']) {
    expect(() => fromBase64(long + end)).toThrow('Invalid Base64');
  }
});

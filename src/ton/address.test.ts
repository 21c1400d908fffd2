/*
 * Pins address parsing and printing to fixed texts. One hash on workchain 0 is written in several
 * friendly forms and read back with its flags, a masterchain address covers the negative workchain
 * and the second alphabet, and malformed texts must fail both in the throwing parser and in the
 * one that returns null.
 */
import { describe, expect, it } from 'vitest';
import { Address, parseAddress } from './address';

const HASH = 'bb61c1ec5026c2acf14d0d2534c14b53db4cd8e50eda519bfb62ebecc19c24b2';

describe('Address', () => {
  it('reads and writes the raw form and each friendly one', () => {
    const address = Address.parse(`0:${HASH}`);
    // The first two texts are equal because this address happens to contain neither "-" nor "_",
    // so the choice of alphabet changes nothing.
    const forms = [
      ['EQC7YcHsUCbCrPFNDSU0wUtT20zY5Q7aUZv7YuvswZwksqDX', {}],
      ['EQC7YcHsUCbCrPFNDSU0wUtT20zY5Q7aUZv7YuvswZwksqDX', { urlSafe: false }],
      ['UQC7YcHsUCbCrPFNDSU0wUtT20zY5Q7aUZv7YuvswZwksv0S', { bounceable: false }],
      ['kQC7YcHsUCbCrPFNDSU0wUtT20zY5Q7aUZv7YuvswZwkshtd', { testOnly: true }],
    ] as const;
    for (const [text, options] of forms) {
      const { bounceable = true, testOnly = false } = options as { bounceable?: boolean; testOnly?: boolean };
      expect(address.toString(options)).toBe(text);
      const parsed = Address.parseFriendly(text);
      expect(parsed).toMatchObject({ isBounceable: bounceable, isTestOnly: testOnly });
      expect(parsed.address.equals(address)).toBe(true);
    }
  });

  it('knows the masterchain and both alphabets', () => {
    const resolver = Address.parse('Ef_lZ1T4NCb2mwkme9h2rJfESCE0W34ma9lWp7-_uY3zXDvq');
    expect(resolver.workChain).toBe(-1);
    const standard = resolver.toString({ urlSafe: false });
    expect(standard).toBe('Ef/lZ1T4NCb2mwkme9h2rJfESCE0W34ma9lWp7+/uY3zXDvq');
    expect(Address.parse(standard).toRawString()).toBe(resolver.toRawString());
    expect(Address.parse(resolver.toRawString().toUpperCase()).equals(resolver)).toBe(true);
  });

  // "128:" passes the pattern of the raw form and is refused by the constructor, since a workchain
  // must fit into a signed byte.
  it.each([
    '',
    '0:',
    `0:${HASH}0`,
    `0:${HASH.slice(1)}g`,
    `128:${HASH}`,
    ` 0:${HASH}`,
    'EQC7YcHsUCbCrPFNDSU0wUtT20zY5Q7aUZv7YuvswZwksqDY', // checksum
    'EQC7YcHsUCbCrPFNDSU0wUtT20zY5Q7aUZv7YuvswZwksqD',
    'EQC7YcHsUCbCrPFNDSU0wUtT20zY5Q7aUZv7YuvswZwksqDX=',
    'alice.ton',
  ])('refuses "%s"', (text) => {
    expect(() => Address.parse(text)).toThrow('Invalid address');
    expect(parseAddress(text)).toBeNull();
  });
});

/*
 * Round trip of install links: what generateAppLink writes must come back unchanged through
 * resolveUrl, and cells laid out in other ways must be turned down. The last table feeds
 * hand-built cells straight to resolveInstallUrl.
 */
import { expect, test } from 'vitest';
import { installLink, textCell } from '@/testing/sampleLinks';
import { type Builder, beginCell } from '@/ton/cell/Builder';
import { generateAppLink } from './generateAppLink';
import { resolveInstallUrl } from './resolveInstallUrl';
import { resolveUrl } from './resolveUrl';

const url = 'https://notes.test/app?page=1';

// The last title has 64 letters of two bytes each: 128 bytes, one more than a cell takes, so it is
// dropped.
test.each([
  ['Заметки', 'Заметки'],
  ['', null],
  ['я'.repeat(64), null],
])('the link with the title "%s" reads back, on its own network alone', (title, customTitle) => {
  for (const isTestnet of [false, true]) {
    const link = generateAppLink(url, title, isTestnet);
    expect(resolveUrl(link, isTestnet)).toEqual({ type: 'install', url, customTitle, customImage: null });
    expect(resolveUrl(link, !isTestnet)).toBeNull();
  }
});

test('without a title the cell is the address and one bit; an address that fits no cell stays as it is', () => {
  expect(generateAppLink(url, null, false)).toBe(installLink(url));
  // Padded to 128 ASCII characters, the address is one byte too long.
  expect(generateAppLink(url.padEnd(128, '0'), 'Notes', false)).toBe(url.padEnd(128, '0'));
});

const text = textCell('text');
const afterUrl = () => beginCell().storeRef(textCell(url));

// Each cell breaks one read. In "flags cut short", 100 gives extras, no title and no picture, and
// then the fourth flag is missing.
test.each<[string, Builder]>([
  ['no address', beginCell().storeBit(false)],
  ['half a letter', beginCell().storeRef(beginCell().storeStringTail(url).storeBit(true).endCell()).storeBit(false)],
  ['no flag', afterUrl()],
  ['a reference without extras', afterUrl().storeBit(false).storeRef(text)],
  ['flags cut short', afterUrl().storeUint(0b100, 3)],
  ['a title that is missing', afterUrl().storeUint(0b1100, 4)],
  ['a picture without its blurhash', afterUrl().storeUint(0b1010, 4).storeRef(text)],
  ['a bit after the end', afterUrl().storeUint(0b10000, 5)],
])('a cell with %s is refused', (_, cell) => {
  // Called directly, since resolveUrl would turn the error into null.
  expect(() => resolveInstallUrl(cell.endCell().toBase64())).toThrow('Invalid endpoint');
});

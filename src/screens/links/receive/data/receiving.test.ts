/*
 * Checks that what the receive screen shows and what its code and link say are the same. Links are
 * built by `receivingOnTon` or `receivingOnSolana` and resolved again with `resolveUrl`, and on
 * TON also drawn and read as pictures. Further cases cover input that gives no address or no code,
 * and the shape of the dots.
 */
import { describe, expect, test } from 'vitest';
import { resolveUrl } from '@/core/links/resolveUrl';
import { drawCode, readCode } from '@/testing/codes';
import { Address } from '@/ton/address';
import { createQRMatrix, QRMatrix } from './qrMatrix';
import { dotsPath, layoutOf } from './qrPaths';
import { receivingOnSolana, receivingOnTon } from './receiving';

const addressOf = (byte: number) => new Address(0, new Uint8Array(32).fill(byte));
// In friendly form these have "-" and "_".
const [mine, other, master] = [addressOf(0xfb), addressOf(0xff), addressOf(0xfe)];
/**
 * Not bounceable, so the rows below that fall back to the own wallet expect false.
 */
const own = { address: mine, isBounceable: false };
const asset = { address: master.toRawString(), content: { icon: null, name: 'Bean' } };

describe.each([false, true])('on testnet: %s', (isTestnet) => {
  // After the name come the parameters, the address expected, and whether it is bounceable. A
  // given address keeps its own bounce flag, but is printed anew for the current network, even if
  // it came in the form of the other one.
  test.each([
    ['the own wallet', {}, mine, false],
    ['a given address', { addr: other.toString({ testOnly: !isTestnet }) }, other, true],
    ['a given address that does not bounce', { addr: other.toString({ bounceable: false }) }, other, false],
    ['the own wallet in place of a damaged address', { addr: 'EQ' }, mine, false],
    ['a token', { asset }, mine, false],
  ])('the smallest code for %s reads back as the shown address', async (_, params, address, isBounceable) => {
    // 184 below is the card's smallest code: 230 with a comment, times 0.8 on a narrow window.
    const shown = receivingOnTon(params, own, { isTestnet })!;
    expect(shown.address).toBe(address.toString({ testOnly: isTestnet, bounceable: isBounceable }));
    expect(await readCode(await drawCode(shown.link, 184))).toBe(shown.link);
    const kind = 'asset' in params ? { type: 'jetton-transaction', jettonMaster: master } : { type: 'transaction' };
    expect(resolveUrl(shown.link, isTestnet)).toMatchObject({ ...kind, address, isBounceable, amount: null });
  });
});

test('a Solana link reads back', () => {
  const recipient = 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v';
  expect(resolveUrl(receivingOnSolana(recipient)!.link, false)).toEqual({
    type: 'solana-transfer',
    request: { recipient },
  });
});

// With `own` null there is nothing to fall back on, whether the address is absent or damaged.
test('a hardware wallet without a readable address has nothing to show', () => {
  for (const addr of [undefined, 'EQ']) expect(receivingOnTon({ addr }, null, { isTestnet: false })).toBeNull();
});

test('the empty text and one that is too long have no code', () => {
  // The largest QR version holds 2331 bytes at level M, so 3000 don't fit.
  for (const text of ['', 'x'.repeat(3000)]) expect(() => createQRMatrix(text, 'medium')).toThrow();
});

test('a dot is round where it has no neighbour, also one that the logo hides', () => {
  // 37 modules of 10 pixels: the disc reaches 3 from the centre, 18.
  const dark = ['0,0', '9,1', '11,1', '12,1', '11,2', '21,18', '22,18'];
  const bits = Array.from({ length: 37 * 37 }, (_, at) => dark.includes(`${at % 37},${Math.floor(at / 37)}`));
  // Each dot ends in " Z", so the split leaves an empty piece at the end, which is cut off.
  const dots = dotsPath(layoutOf(new QRMatrix(bits), 370))
    .split(' Z')
    .slice(0, -1);
  // One digit for each corner, clockwise from the top left: 5 is round, half of a module of 10,
  // and 0 is square.
  const radii = dots.map((dot) => [...dot.matchAll(/A (\d+)/g)].map(([, radius]) => radius).join(''));
  // The module at 0,0 lies in a finder and 21,18 in the disc, so neither is drawn. Yet 22,18 has
  // square corners on its left, because the hidden module still counts as its neighbour. The dots
  // come column by column, so 11,2 precedes 12,1.
  expect(radii).toEqual(['5555', '5000', '0055', '0550', '0550']);
});

test.each([
  ['coins', { ticker: 'TON' }, { type: 'transaction', comment: 'Top Up' }, 'Top Up'],
  ['a token', { ticker: 'USDT', tokenContract: master.toString() }, { jettonMaster: master, comment: null }, undefined],
])('the link to a card account for %s pays that account', (_, cryptoCurrency, link, comment) => {
  // The account is given in the form that doesn't bounce, but is expected in the default form,
  // since a card address is printed without regard to the flag it came with.
  const address = other.toString({ bounceable: false });
  const shown = receivingOnTon({ asset: { ...asset, address, nuvela: { cryptoCurrency } } }, own, { isTestnet: false });
  expect([shown?.address, shown?.comment]).toEqual([other.toString(), comment]);
  expect(resolveUrl(shown!.link, false)).toMatchObject({ ...link, address: other });
});

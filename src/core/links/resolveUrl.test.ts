/*
 * Covers resolveUrl from the outside: a text goes in, and its meaning, an error or null comes out.
 * Tables hold the single cases, while loops try each claimed path, single changed characters and
 * random transfers. Some links also leave something behind, namely a return strategy, an
 * invitation's mark or a log entry, and those tests read that state after resolving.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { body, installLink, master, recipient, sampleLinks, textCell } from '@/testing/sampleLinks';
import { seededRandom } from '@/testing/seededRandom';
import { Address } from '@/ton/address';
import { toBase64 } from '@/ton/bytes';
import { writeBoc } from '@/ton/cell/boc';
import { clearAllErrorLogs, getErrorLogs } from '../log';
import { getDogsRef } from './dogsRef';
import { getLastReturnStrategy } from './lastReturnStrategy';
import { claimedPaths, productHosts } from './linkForms';
import { resolveUrl } from './resolveUrl';

const resolve = (link: string) => resolveUrl(link, false);
const web = 'https://quillon.test';
const solana = '11111111111111111111111111111111';
/**
 * The largest amount that a transfer accepts: the limit itself, 2^120, is already refused.
 */
const MOST = 2n ** 120n - 1n;

afterEach(() => void vi.useRealTimers());

test.each(sampleLinks)('%s', (link, meaning) => expect(resolve(link)).toEqual(meaning));

// Keys that differ only in case are all read in turn, so "amount=x&AMOUNT=2" fails at the first,
// while a key repeated in the same case keeps its last value. For a jetton, "1+002,5" loses its
// blank and reads as 1002.5, which is 1,002,500,000,000 at nine decimals. "%2526" must be decoded
// once, to "%26".
test.each<[string, object]>([
  ['amount=1.5', { amount: 0n }],
  ['amount=', { amount: 0n }],
  ['amount=%20007%20', { amount: 7n }],
  [`amount=${MOST}`, { amount: MOST }],
  [`amount=${MOST + 1n}`, { error: 'InvalidAmount' }],
  ['amount=-1', { error: 'InvalidAmount' }],
  ['amount=%2B1', { error: 'InvalidAmount' }],
  ['amount=2,5', { error: 'InvalidAmount' }],
  [`amount=2.5&jetton=${master}`, { amount: 0n }],
  [`amount=1+002,5&JETTON=${master}`, { amount: 1_002_500_000_000n }],
  [`amount=${MOST}&jetton=${master}`, { amount: MOST * 10n ** 9n }],
  [`amount=${MOST + 1n}&jetton=${master}`, { error: 'InvalidAmount' }],
  [`amount=--1&jetton=${master}`, { error: 'InvalidAmount' }],
  [`jetton=${master}&fee-amount=0&forward-amount=2`, { feeAmount: 0n, forwardAmount: 2n }],
  ['fee-amount=1&forward-amount=2', { type: 'transaction' }],
  ['exp=12abc', { expiresAt: 12 }],
  ['amount=5&text=&jetton=&bin=&init=&exp=', { type: 'transaction', amount: 5n, payload: null, stateInit: null }],
  [`amount=5&jetton=${master}&fee-amount=&forward-amount=`, { feeAmount: 0n, forwardAmount: 0n }],
  [`exp=${2 ** 53}`, { error: 'InvalidExpiresAt' }],
  ['bin=x&amount=x', { error: 'InvalidPayload' }],
  ['Amount=x&bin=x', { error: 'InvalidAmount' }],
  ['amount=x&AMOUNT=2', { error: 'InvalidAmount' }],
  ['amount=x&amount=2', { amount: 2n }],
  ['amount=1&AMOUNT=2&text=a&TEXT=%2526', { amount: 2n, comment: '%26' }],
  [`bin=${body.toBase64()}`, { payload: body }],
  [`bin=${toBase64(writeBoc([body, textCell('second root')]))}`, { payload: body }],
])('a transfer with %s', (query, meaning) => {
  expect(resolve(`ton://transfer/${recipient}?${query}`)).toMatchObject(meaning);
});

// Scheme and host count in any case. The escaped forms carry "+", "/" or ":" as %2B, %2F and %3A,
// which are restored before the address is parsed.
test.each([
  `TON://Transfer/${recipient}/`,
  `http://QUILLON.test/TRANSFER/${recipient}/`,
  `https://www.sandbox.quillon.test/transfer/${recipient.toString({ urlSafe: false })}`,
  `ton://transfer/${encodeURIComponent(recipient.toString({ urlSafe: false }))}`,
  `${web}/transfer/${encodeURIComponent(recipient.toRawString())}`,
])('%s is the same transfer as the bare address', (link) => expect(resolve(link)).toEqual(resolve(`${recipient}`)));

test('a Solana Pay link may have empty keys, too', () =>
  expect(resolve(`solana:${solana}?amount=&reference=&memo=`)).toEqual(resolve(`solana:${solana}?memo=`)));

// "/Transfer/" is recognised as a transfer, but only the forms in all small or all capital letters
// are cut off, so the rest is no address.
test.each([
  [`${web}/Transfer/${recipient}`, 'InvalidAddress'],
  [`${web}/nuvela/invite/`, 'InvalidNuvelaPath'],
  ['solana:', 'InvalidSolanaTransferUrl'],
  [`solana:${solana}1`, 'InvalidSolanaTransferUrl'],
  [`solana:${solana}?amount=.5`, 'InvalidSolanaTransferUrl'],
  [`solana:${solana}?spl-token=`, 'InvalidSolanaTransferUrl'],
  [`solana:${solana}?reference=x&reference=${solana}`, 'InvalidSolanaTransferUrl'],
  [`solana:${solana}?memo=${'m'.repeat(2004)}`, 'InvalidSolanaTransferUrl'],
  ['solana:http://pay.test', 'InvalidSolanaTransferUrl'],
  ['solana:https%3A%2F%2Fpay.test%', 'InvalidSolanaTransferUrl'],
])('%s is faulty', (link, error) => expect(resolve(link)).toEqual({ type: 'error', error }));

test.each([
  '',
  recipient.toRawString(),
  ...['quillon.test@evil.test', 'quillon.test.evil.test', 'evilquillon.test', 'quillon.test:8443'].map(
    (host) => `https://${host}/transfer/${recipient}`,
  ),
  `ftp://quillon.test/transfer/${recipient}`,
  `quillon://transfer/${recipient}`,
  'ton://transfer',
  `ton://tx/${recipient}`,
  `ton://tx/${recipient}/42`,
  'ton://tx/%/1_a',
  'https://www.quillon.test/send',
  'https://sandbox.quillon.test/send',
  `${web}/send/`,
  `${web}/share/tx/${recipient}/1_a`,
  `${web}/inapp`,
  `${web}/external?url=%25`,
  `${web}/changelly/transaction/1`,
  `${web}/nuvela/ton-connect?path=a`,
  'tc://sendtransaction?message=a&from=b&to=c',
  'tc://sendtransaction?message=a&from=b&to=c&validUntil=never',
  ...['http://shop.test', 'https://shop', 'https://10.0.0.1', 'https://bücher.test', 'https://*.shop.test'].map((url) =>
    installLink(url),
  ),
  installLink('https://shop.test', (cell) => cell.storeUint(0, 2)),
  installLink('https://shop.test', (cell) => cell.storeUint(0b1000, 4).storeRef(body)),
])('%s is no link of the app', (link) => expect(resolve(link)).toBeNull());

test('an install link may say more than is known, have a blank title, and name a local server', () => {
  const url = 'http://127.0.0.1:4400/app';
  // The bits 110111 mean extras, a title, no picture and more to come. The last two bits and the
  // second reference are that surplus, which is left unread.
  const link = installLink(url, (cell) => cell.storeUint(0b110111, 6).storeRef(textCell(' ')).storeRef(body));
  expect(resolve(link)).toEqual({ type: 'install', url, customTitle: null, customImage: null });
});

test('each path that the phones claim on a host is read there', () => {
  // An install path must end in a real cell. For the other prefixes "x" will do, because an error
  // counts as read here and only null fails.
  const endings = new Map([['/app/', installLink('https://shop.test').split('/app/')[1]]]);
  for (const host of productHosts) {
    const { prefixes, paths } = claimedPaths(host);
    for (const path of [...paths, ...prefixes.map((prefix) => prefix + (endings.get(prefix) ?? 'x'))]) {
      // One query serves all the paths: "url" for the pages, "address" for the exchange, and "v",
      // "id" and "r" for a connection.
      const link = `https://${host}${path}?url=a&address=a&v=2&id=a&r=a`;
      expect(resolveUrl(link, host.includes('sandbox')), link).not.toBeNull();
    }
  }
});

test('a return strategy without a request is kept for a minute, and an invitation says whose it is', () => {
  vi.useFakeTimers();
  expect(resolve(`${web}/ton-connect?ret=back`)).toBeNull();
  // A complete request doesn't store its "ret", so "back" must survive this line.
  resolve(`${web}/ton-connect?ret=none&v=2&id=a&r=b`);
  // At exactly 60,000 ms the strategy still holds; one millisecond later it is gone.
  vi.advanceTimersByTime(60_000);
  expect(getLastReturnStrategy()).toBe('back');
  vi.advanceTimersByTime(1);
  expect(getLastReturnStrategy()).toBeNull();

  // The second invitation has to clear the mark that the first one set.
  expect(['dogs', 'cats'].map((id) => resolve(`${web}/nuvela/i/${id}`) && getDogsRef())).toEqual([true, false]);
});

test('the error log hears of a text that does not read, but not what it said', () => {
  clearAllErrorLogs();
  // One text for each place of failure: no URL, a cell whose address is no URL, and a stray "%"
  // that can't be decoded.
  for (const text of ['hunter2', installLink('hunter2'), 'ton://tx/hunter2%/1_a']) resolve(text);
  expect(getErrorLogs().map(({ message, url }) => `${url} ${message}`)).toEqual([
    'resolveUrl:parseUrl Invalid URL',
    'resolveUrl:parseUrl Invalid endpoint',
    'resolveUrl:parseUrl URI malformed',
  ]);
  expect(JSON.stringify(getErrorLogs())).not.toContain('hunter2');
});

test('one changed character never gives another address', () => {
  const text = `${recipient}`;
  for (let at = 0; at < text.length; at++) {
    // The codes include the character that already stands there, so a transfer to the same address
    // is as valid a result as the error.
    for (let code = 0; code < 128; code++) {
      const link = resolve(`ton://transfer/${text.slice(0, at)}${String.fromCharCode(code)}${text.slice(at + 1)}`);
      if (link?.type === 'transaction') expect(link.address).toEqual(recipient);
      else expect(link).toEqual({ type: 'error', error: 'InvalidAddress' });
    }
  }
});

test('random transfers read back exactly', () => {
  // The fixed seed makes a failing round repeatable, and the link is shown with the failure.
  const random = seededRandom(7);
  const below = (limit: number) => Math.floor(random() * limit);
  const pieces = ['&', '+', '%', '%20', '=', '#', '?', ' ', '\n', '&amount=1', '🍕', '👩‍👧', 'ü', 'a'];
  for (let round = 0; round < 1000; round++) {
    const hash = Uint8Array.from({ length: 32 }, () => below(256));
    // The workchain is -1 or 0.
    const address = new Address(below(2) - 1, hash);
    const isBounceable = below(2) === 0;
    // A 32-bit number moved up by at most 88 bits stays below 2^120, so no amount is refused.
    const amount = BigInt(below(2 ** 32)) << BigInt(below(89));
    // Pieces such as "&amount=1" would change the transfer if the comment weren't escaped and read
    // back as one value.
    const comment = Array.from({ length: below(12) }, () => pieces[below(pieces.length)]).join('');
    const start = below(2) ? 'ton:/' : web;
    // The first form writes a blank as "%20", the second as "+". Both must give the same comment.
    const text = below(2) ? `text=${encodeURIComponent(comment)}` : new URLSearchParams({ text: comment });
    const link = `${start}/transfer/${address.toString({ bounceable: isBounceable })}?${text}&amount=${amount}`;
    expect(resolve(link), link).toMatchObject({ type: 'transaction', address, isBounceable, amount, comment });
  }
});

/*
 * Pairs links with the results they should resolve to, as data for tests. The constants first
 * build the shared values, and each of these goes into a pair twice: encoded in the link and
 * decoded in the expected result. Values are picked so that a wrong or skipped decoding step
 * shows, such as Base64 with "+" and "/", double percent-encoding and mixed case. Successful links
 * come first, then those that end in an error.
 */
import { base58 } from '@scure/base';
import type { ResolvedUrl, ResolveUrlError } from '@/core/links/resolvedUrl';
import { Address } from '@/ton/address';
import { toUrlSafe } from '@/ton/bytes';
import { type Builder, beginCell } from '@/ton/cell/Builder';

/**
 * Repeated 0xfb bytes bring out the two Base64 digits in which the standard and the URL-safe
 * alphabets differ: 0xfbfbfb splits into 62, 63, 47 and 59, and 62 and 63 are "+" and "/" or "-"
 * and "_".
 */
export const recipient = new Address(0, new Uint8Array(32).fill(0xfb));
/**
 * Differs from the recipient, so a result that swaps the two addresses can't match.
 */
export const master = new Address(0, new Uint8Array(32).fill(2));
/** Its Base64 has a "+". */
export const body = beginCell().storeUint(0xfbefbefb, 32).storeRef(beginCell().endCell()).endCell();

/**
 * Two different keys of 32 bytes, the length of a Solana address. The cast is needed because map
 * returns a string[] of unknown length.
 */
const [mint, solana] = [3, 4].map((byte) => base58.encode(new Uint8Array(32).fill(byte))) as [string, string];
/**
 * Percent-encoded because a bare "+" in a query is read as a space, as in the sample where
 * "%26+cake" becomes "& cake".
 */
const bag = encodeURIComponent(body.toBase64());
/**
 * 14 times 3 characters and "A=" make 44, the Base64 length of 32 bytes. Its "/" would split the
 * path of the tx link, so it is percent-encoded there.
 */
const hash = `${'h+/'.repeat(14)}A=`;
const web = 'https://quillon.test';

/**
 * Gives each text a cell of its own, which the install links then attach as a reference.
 */
export const textCell = (text: string) => beginCell().storeStringTail(text).endCell();

/** `extras` writes what follows the web app's address. */
export const installLink = (url: string, extras: (cell: Builder) => Builder = (cell) => cell.storeBit(false)) =>
  `${web}/app/${toUrlSafe(
    extras(beginCell().storeRef(textCell(url)))
      .endCell()
      .toBase64(),
  )}`;

/**
 * The references follow in the order title, image address, blurhash. With the web app's address
 * before them they make four, the most a cell can hold. The spaces around the title must survive.
 */
const withExtras = (cell: Builder) =>
  cell
    .storeUint(0b1110, 4)
    .storeRef(textCell(' Shop '))
    .storeRef(textCell('https://i.test/a'))
    .storeRef(textCell('LK'));

/**
 * Entries whose address carries other flags override these after the spread, since the later
 * property wins.
 */
const toAddress = { address: recipient, isBounceable: true, isTestOnly: false };
/**
 * What a link leaves out is expected as null. An expiry isn't listed here, and only the entry with
 * "exp" adds one.
 */
const ofTon = { comment: null, amount: null, payload: null, stateInit: null };
/**
 * Next to a jetton, "amount=15" is expected as 15 * 10^9, while "fee-amount=9" stays 9.
 */
const ofJetton = { jettonMaster: master, comment: null, amount: null, payload: null };
/**
 * The address is valid, so the error can come from the query alone. "AAAA" is proper Base64 for
 * three zero bytes but no bag of cells, and a forward amount of 2 exceeds the fee of 1.
 */
const failing = (query: string, error: ResolveUrlError): [string, ResolvedUrl] => [
  `ton://transfer/${recipient}?${query}`,
  { type: 'error', error },
];

/** A link of every kind and for every error, with what it means on mainnet. */
export const sampleLinks: [link: string, ResolvedUrl][] = [
  [recipient.toString({ bounceable: false }), { type: 'transaction', ...toAddress, ...ofTon, isBounceable: false }],
  [
    `ton://transfer/${recipient.toString({ testOnly: true })}?amount=2000000000&text=Tea%20%26+cake&init=${bag}&exp=4000000000`,
    {
      type: 'transaction',
      ...toAddress,
      isTestOnly: true,
      ...ofTon,
      amount: 2_000_000_000n,
      comment: 'Tea & cake',
      stateInit: body,
      expiresAt: 4_000_000_000,
    },
  ],
  [
    `${web}/transfer/${recipient.toRawString()}?bin=${bag}`,
    { type: 'transaction', ...toAddress, ...ofTon, payload: body },
  ],
  [
    `${web}/transfer/${recipient}?amount=15&jetton=${master}&fee-amount=9&forward-amount=1`,
    {
      type: 'jetton-transaction',
      ...toAddress,
      ...ofJetton,
      amount: 15n * 10n ** 9n,
      feeAmount: 9n,
      forwardAmount: 1n,
    },
  ],
  ['ton-test://transfer/alice.ton?amount=1', { type: 'domain-transfer', domain: 'alice.ton', ...ofTon, amount: 1n }],
  [
    `${web}/transfer/alice.ton?jetton=${master}&init=${bag}`,
    { type: 'domain-jetton-transfer', domain: 'alice.ton', ...ofJetton, feeAmount: null, forwardAmount: null },
  ],
  [
    'ton://connect/SeSsion?endpoint=a.test&ENDPOINT=b.test',
    { type: 'connect', session: 'SeSsion', endpoint: 'b.test' },
  ],
  ['https://www.quillon.test/Connect/SeSsion', { type: 'connect', session: 'SeSsion', endpoint: null }],
  ['tc://?v=2&id=ab&r=%257B&ret=back', { type: 'tonconnect', query: { v: '2', id: 'ab', r: '%7B', ret: 'back' } }],
  [`${web}/x/ton-connect?v=2&id=ab&r=c`, { type: 'tonconnect', query: { v: '2', id: 'ab', r: 'c' } }],
  [
    'tc://sendTransaction?message=a+b%252F&from=ab&to=0%253Ac&validUntil=17s',
    { type: 'tonconnect-request', query: { message: 'a+b/', from: 'ab', to: '0:c', validUntil: 17 } },
  ],
  [
    installLink('https://shop.test/a'),
    { type: 'install', url: 'https://shop.test/a', customTitle: null, customImage: null },
  ],
  [
    installLink('https://shop.test', withExtras),
    {
      type: 'install',
      url: 'https://shop.test',
      customTitle: ' Shop ',
      customImage: { url: 'https://i.test/a', blurhash: 'LK' },
    },
  ],
  [`ton://tx/${recipient}/42_${encodeURIComponent(hash)}`, { type: 'tx', address: `${recipient}`, lt: '42', hash }],
  [`${web}/inapp?url=https%253A%252F%252Fa.test`, { type: 'in-app-url', url: 'https://a.test' }],
  [`${web}/inapp?url=javascript:alert(1)`, { type: 'in-app-url', url: 'javascript:alert(1)' }],
  [`${web}/External?url=mailto:a@a.test`, { type: 'external-url', url: 'mailto:a@a.test' }],
  [`${web}/external?url=intent://scan`, { type: 'external-url', url: 'intent://scan' }],
  [
    `${web}/changelly/transaction/Order1?address=${solana}`,
    { type: 'changelly-transaction', transactionId: 'Order1', address: solana },
  ],
  [`${web}/nuvela/Transactions?transactionId=7`, { type: 'nuvela-transactions', query: { transactionId: '7' } }],
  ['quillon://nuvela?path=%252Fcards&a=%252F', { type: 'nuvela-path', path: '/cards', query: { a: '%2F' } }],
  [`${web}/nuvela/invite/Ab`, { type: 'nuvela-invite', inviteId: 'Ab' }],
  [`${web}/nuvela/i/dogs`, { type: 'nuvela-invitation', invitationId: 'dogs' }],
  [
    `solana:${solana}?amount=0.10&spl-token=${mint}&reference=${mint}&reference=${solana}&memo=M&label=A+b&message=c`,
    {
      type: 'solana-transfer',
      request: {
        recipient: solana,
        amount: '0.10',
        splToken: mint,
        reference: [mint, solana],
        memo: 'M',
        label: 'A b',
        message: 'c',
      },
    },
  ],
  [
    'solana:https%3A%2F%2Fpay.test%2F%3Forder%3D1?label=Shop',
    { type: 'solana-transfer', request: { link: 'https://pay.test/?order=1', label: 'Shop' } },
  ],
  [`${web}/new-wallet`, { type: 'new-wallet', query: {} }],
  [`${web}/deposit?addresses=${master}`, { type: 'deposit', query: { addresses: `${master}` } }],
  [`${web}/Security`, { type: 'security', query: {} }],
  [`${web}/earnings`, { type: 'earnings', query: {} }],
  [`${web}/swap?a=1&a=2`, { type: 'swap', query: { a: '2' } }],
  [`${web}/send`, { type: 'send', query: {} }],

  ['ton://transfer/alice', { type: 'error', error: 'InvalidAddress' }],
  failing('bin=AAAA', 'InvalidPayload'),
  failing('init=AAAA', 'InvalidStateInit'),
  failing(`jetton=${master.toRawString()}`, 'InvalidJetton'),
  failing('amount=0x10', 'InvalidAmount'),
  failing('fee-amount=-1', 'InvalidJettonFee'),
  failing('forward-amount=1.5', 'InvalidJettonForward'),
  failing(`jetton=${master}&fee-amount=1&forward-amount=2`, 'InvalidJettonAmounts'),
  failing('exp=soon', 'InvalidExpiresAt'),
  ['quillon://nuvela/invite/Ab', { type: 'error', error: 'InvalidNuvelaPath' }],
  [`solana:${solana}?amount=1e3`, { type: 'error', error: 'InvalidSolanaTransferUrl' }],
];

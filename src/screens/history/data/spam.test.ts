/*
 * Checks the spam verdicts from the bottom up: first the score of a text, then whole transactions
 * and jetton transfers. The made-up context lists one known, one denied and one listed address,
 * and `friend` plays the stranger, whose messages are judged by content. The same entries also run
 * on testnet, where nothing is spam.
 */
import { expect, test } from 'vitest';
import { formatTransaction } from '@/sync/history/formatTransactions';
import {
  friend,
  jettonWallet,
  type MadeUpMessage,
  madeUpAddress,
  madeUpContext,
  madeUpJettonTransfer,
  madeUpTransaction,
  noticeOf,
  owner,
  transferOf,
} from '@/testing/madeUpHistory';
import type { Address } from '@/ton/address';
import { commentBody } from '@/ton/comment';
import { isJettonTxSPAM, isTxSPAM, type SpamCheckContext } from './spam';
import { matchesWeightedKeywords, SPAM_KEYWORDS_EN, SPAM_KEYWORDS_RU, spamScore } from './spamKeywords';

test.each([
  ['Thanks for lunch', 0],
  ['free airdrop reward', 30],
  ['HTTPS://a.COM', 150],
  ['t.me/some_bot', 130],
  ['Winner', 20],
  ['free\nfree\rfree\tfree', 30],
  ['you have won, we have won', 50],
  ['Ваш кошелек', 10],
  ['бонус '.repeat(10), 100],
  [`www.a ${'приз '.repeat(2)}`, 100],
])('%j scores %i', (text, score) => {
  // The limit is inclusive: exactly 100 already matches.
  expect([spamScore(text), matchesWeightedKeywords(text)]).toEqual([score, score >= 100]);
});

test('no keyword is lost to the layout of its table', () => {
  // A lost comma would fuse two keywords into one, and a repeated keyword would merge in the Map;
  // either changes the size. The English 67 are 5 + 6 + 3 + 1 + 52.
  expect([SPAM_KEYWORDS_EN.size, SPAM_KEYWORDS_RU.size]).toEqual([67, 54]);
});

const [known, denied, listed] = [10, 11, 12].map(madeUpAddress) as [Address, Address, Address];
/**
 * All three addresses are known wallets, so the spam verdicts on `denied` and `listed` also prove
 * that those lists are asked before the known ones.
 */
const context: SpamCheckContext = {
  knownWallets: new Map([known, denied, listed].map((address) => [`${address}`, { name: 'Known' }])),
  trusted: new Set(),
  isDenyAddress: (address) => address === `${denied}`,
  spamWallets: [`${listed}`],
  spamMinAmount: 50_000_000n,
  isTestnet: false,
};
const testnet = { ...context, isTestnet: true };
const advert = 'https://prize.com';
const advertised = commentBody(advert).toBase64();
const thanks = commentBody('Thanks');

// The minimum itself is enough, and small change counts against a sender only together with a
// comment. Tokens are exempt from the minimum, because the coins that come with them say nothing
// of their worth. A known name excuses a notice that came from the jetton wallet, but not the
// forged one.
test.each<[string, MadeUpMessage, boolean]>([
  ['small change with a comment', { value: 49_999_999n, body: thanks }, true],
  ['the minimum with a comment', { value: 50_000_000n, body: thanks }, false],
  ['small change alone', { value: 1n }, false],
  ['an advertisement', { body: commentBody(advert) }, true],
  ['one from a known wallet', { party: known, body: commentBody(advert) }, false],
  ['anything from a denied one', { party: denied }, true],
  ['or from a listed one', { party: listed }, true],
  ['tokens with a comment', { party: jettonWallet, value: 1n, body: noticeOf(1n, friend, 'Thanks') }, false],
  ['tokens with an advertisement', { party: jettonWallet, body: noticeOf(1n, friend, advert) }, true],
  ['the same from a known wallet', { party: jettonWallet, body: noticeOf(1n, known, advert) }, false],
  ['a forged notice that names a known wallet', { body: noticeOf(1n, known, advert) }, true],
])('%s', (_, message, isSpam) => {
  // The same message is formatted once as received and once as sent; what the wallet sent itself
  // is never spam.
  const [received, sent] = [{ received: message }, { sent: [message] }].map((transaction) =>
    formatTransaction(madeUpTransaction(transaction), madeUpContext()),
  );
  expect([isTxSPAM(received!, context), isTxSPAM(received!, testnet), isTxSPAM(sent!, context)]).toEqual([
    isSpam,
    false,
    false,
  ]);
});

test('a known party excuses no tokens that only name it as their sender', () => {
  const received = { party: jettonWallet, body: noticeOf(1n, known, advert) };
  const tx = formatTransaction(madeUpTransaction({ received }), madeUpContext({ isVerified: false }));
  const transfer = madeUpJettonTransfer({ source: `${known}`, forward_payload: advertised });
  expect(isTxSPAM(tx, context)).toBe(true);
  // With `isVerified: false` the source counts as a mere claim, so the known wallet is passed over
  // and the words decide.
  expect(isJettonTxSPAM(transfer, { ...context, own: owner, isVerified: false })).toBe(true);
});

test('whoever passes for somebody that was paid is spam, also with money and no word', () => {
  const tx = formatTransaction(madeUpTransaction({ received: {} }), madeUpContext());
  const transfer = madeUpJettonTransfer({ source: `${friend}` });
  // The flag is set by hand on otherwise equal entries, so it alone turns the verdict.
  const judged = (isImpostor: boolean) => [
    isTxSPAM({ ...tx, isImpostor }, context),
    isJettonTxSPAM({ ...transfer, isImpostor }, { ...context, own: owner, isVerified: true }),
  ];
  expect([judged(false), judged(true)]).toEqual([
    [false, false],
    [true, true],
  ]);
});

// A payload that can't be read has no comment to judge and so isn't spam by itself. The sources
// are given in raw form, while the lists hold friendly ones, so the match relies on `addressKey`.
test.each([
  ['an advertisement', friend, advertised, true],
  ['a comment', friend, thanks.toBase64(), false],
  ['another payload', friend, transferOf(1n).toBase64(), false],
  ['one that cannot be read', friend, 'AAAA', false],
  ['a known sender', known, advertised, false],
  ['a denied one', denied, null, true],
  ['a listed one', listed, null, true],
  ['the owner as sender', owner, advertised, false],
])('a jetton transfer with %s', (_, source, forward_payload, isSpam) => {
  const transfer = madeUpJettonTransfer({ source: source.toRawString(), forward_payload });
  expect([context, testnet].map((one) => isJettonTxSPAM(transfer, { ...one, own: owner, isVerified: true }))).toEqual([
    isSpam,
    false,
  ]);
});

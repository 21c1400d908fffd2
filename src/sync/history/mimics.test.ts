/*
 * Checks which transfers are marked as coming from an address that imitates another. Among
 * strangers who read alike, the order and the size of their gifts decide; an address that reads
 * like a familiar one is marked whatever it gives. `mimicsAmong` first learns from a whole list,
 * newest first, and then marks single transfers.
 */
import { expect, test } from 'vitest';
import {
  friend,
  jettonWallet,
  madeUpContext,
  madeUpSolanaAddress,
  madeUpSolanaTransaction,
  madeUpTransaction,
  noticeOf,
} from '@/testing/madeUpHistory';
import { mimicOf, solanaMimicOf } from '@/testing/mimicOf';
import { toNano } from '@/ton/coins';
import { formatTransactions } from './formatTransactions';
import { mimicsAmong } from './mimics';

const mimic = mimicOf(friend);
const coins = (party: typeof friend, amount: string) => ({ party, value: toNano(amount) });
/** Of a verified jetton with 6 decimals. */
const beans = (sender: typeof friend, amount: bigint) => ({ party: jettonWallet, body: noticeOf(amount, sender) });
const nobody: string[] = [];

// Gifts are listed oldest first, and the last column has the times of the marked ones. 10,000 base
// units of beans are 0.01 of one, far below the whole one asked of a coin that the first stranger
// never gave. Five coins are above it, so the later giver goes free.
test.each([
  ['of two strangers, the second who gives less', [coins(friend, '5'), coins(mimic, '0.01')], nobody, [1]],
  ['nobody who gives as much', [coins(mimic, '0.01'), coins(friend, '5')], nobody, []],
  ['a little of something else', [coins(friend, '5'), beans(mimic, 10_000n)], nobody, [1]],
  ['nobody who gives a whole one of something else', [beans(mimic, 10_000n), coins(friend, '5')], nobody, []],
  ['whoever reads like somebody familiar', [coins(mimic, '5'), coins(friend, '0.01')], [`${friend}`], [0]],
  ['nobody who is familiar, too', [coins(friend, '5'), coins(mimic, '0.01')], [`${friend}`, `${mimic}`], []],
])('marks %s', (_, received, familiar, marked) => {
  // The place in the list serves as time and lt, so the numbers expected are also indices.
  const entries = received.map((message, time) => madeUpTransaction({ received: message, time, lt: time }));
  const context = madeUpContext();
  // `reverse` puts the newest first, as the history has it.
  const rows = formatTransactions(entries.reverse(), context);
  const mark = mimicsAmong(rows, { ...context, familiar: new Map(familiar.map((key) => [key, 0])) });
  expect(rows.map(mark).flatMap(({ isImpostor, base }) => (isImpostor ? base.time : []))).toEqual(marked);
});

// Both addresses read alike. If the payment were enough, the imitator would count as familiar and
// lose its mark. Where no such address is known, paying does make it familiar.
test('a payment makes nobody familiar whose address reads like one that the user knows', () => {
  const paid = madeUpTransaction({ sent: [coins(mimic, '0.01')], time: 1, lt: 1 });
  const received = madeUpTransaction({ received: coins(mimic, '0.01'), time: 2, lt: 2 });
  const context = madeUpContext();
  const isMarked = (familiar: string[]) => {
    const mark = mimicsAmong(formatTransactions([received, paid], context), {
      ...context,
      familiar: new Map(familiar.map((key) => [key, 0])),
    });
    return formatTransactions([received], context).map(mark)[0]?.isImpostor ?? false;
  };
  expect([isMarked([`${friend}`]), isMarked([])]).toEqual([true, false]);
});

test('on Solana a token that anybody could have minted proves nobody', () => {
  const [me, payer, mint] = [1, 2, 3].map(madeUpSolanaAddress) as [string, string, string];
  const imitator = solanaMimicOf(payer);
  const gift = { fromUserAccount: payer, toUserAccount: me, amount: 10 ** 9 };
  // Names no receiving user, only the token account "Mine", which `accountData` ties to the owner.
  const worthless = {
    fromUserAccount: imitator,
    fromTokenAccount: 'His',
    toTokenAccount: 'Mine',
    mint,
    tokenAmount: 1e6,
  };
  const accountData = [{ tokenBalanceChanges: [{ userAccount: me, tokenAccount: 'Mine' }] }];
  const dust = { ...gift, fromUserAccount: imitator, amount: 1 };
  // The payer's gift from 900 comes first and is a whole coin. The imitator's single unit is less,
  // and its million tokens mustn't make up for that, as the mint isn't a known one.
  const entries = [
    madeUpSolanaTransaction({ feePayer: imitator, nativeTransfers: [dust], tokenTransfers: [worthless], accountData }),
    madeUpSolanaTransaction({ feePayer: payer, nativeTransfers: [gift], timestamp: 900 }),
  ];
  const mark = mimicsAmong(entries, { owner: me, network: { isTestnet: false }, familiar: new Map() });
  expect(entries.map((entry) => !!mark(entry).isImpostor)).toEqual([true, false]);
});

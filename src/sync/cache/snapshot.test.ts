/*
 * Fills the process's one query cache by hand, takes snapshots of it and compares what they hold
 * with what the cache still holds. No server or device store is needed: answers go in through
 * `setQueryData`, and the one restore reads from a mocked persister. As all tests share that
 * cache, each starts by emptying it.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { clientPersister } from '@/core/stores/clientPersister';
import { family } from './family';
import { queries } from './queries';
import { allAnswers, forgetAnswersNaming, mark, queryClient } from './queryClient';
import { restoreCache, takeSnapshot } from './snapshot';

beforeEach(() => queryClient.clear());

const card = queries.nuvela('A');
/**
 * A `saved` that is a function shapes the data on its way to the device, so [3, 2, 1] is kept as
 * [3, 2].
 */
const newestTwo = family('newest', { saved: (entries: number[]) => entries.slice(0, 2) });

test.each([
  [queries.account('A').lite, [3, 2, 1]],
  [card.cards('private'), [3, 2, 1]],
  [newestTwo(), [3, 2]],
  [card.status, [3, 2, 1]],
  [card.profile, undefined],
  [card.otp, undefined],
  [queries.solanaTransactionFees('mainnet', 'AA'), undefined],
  [['secret', 'of', 'tomorrow'], undefined],
])('of %j the device keeps %j', (key, kept) => {
  queryClient.setQueryData(key, [3, 2, 1]);
  // A key whose family isn't saved leaves the list of queries empty, and the optional chaining
  // turns that into the undefined of its row.
  expect(takeSnapshot().clientState.queries[0]?.state.data).toEqual(kept);
  // Trimming must work on a copy, since screens go on showing the full answer.
  expect(queryClient.getQueryData(key)).toEqual([3, 2, 1]);
});

test('where a card was sent stays off the device', () => {
  // The same cards sit in three places of the answer, and the delivery has to go from each.
  const cards = [{ id: 'card', delivery: { phone: '+15550100' } }];
  queryClient.setQueryData(card.cards('private'), {
    accounts: [{ balance: '1', cards, vestingAccounts: [{ cards }] }],
    prepaidCards: cards,
  });
  const kept = [{ id: 'card' }];
  expect(takeSnapshot().clientState.queries[0]?.state.data).toEqual({
    accounts: [{ balance: '1', cards: kept, vestingAccounts: [{ cards: kept }] }],
    prepaidCards: kept,
  });
});

test('all answers that name an address can be forgotten', () => {
  const others = queries.account('B').lite;
  // One matching part of a key is enough: the transactions of B go because their key also names S,
  // while B's account data stays.
  for (const key of [card.otp, queries.transactionsV3('B', 'S'), others]) queryClient.setQueryData(key, 1);
  forgetAnswersNaming(['A', 'S']);
  expect(allAnswers().map(({ queryKey }) => queryKey)).toEqual([others]);
});

test('the next run reads again what the service may have said too early', () => {
  const keys = [queries.hintsExtra('A'), queries.account('A').lite];
  const answer = () => {
    for (const key of keys) queryClient.setQueryData(key, 1);
  };
  answer();
  for (const query of allAnswers()) mark(query);
  // The new answers clear the invalidation of both entries, but the timer for the second read of
  // the indexed one still runs. The snapshot therefore marks that one alone as out of date.
  answer();
  const kept = takeSnapshot().clientState.queries;
  expect(keys.map((key) => kept.find(({ queryKey }) => queryKey === key)?.state.isInvalidated)).toEqual([true, false]);
});

test('contacts come before what strangers can fill the device with, and an answer that stays is taken once', () => {
  const [book, old, young] = [
    queries.cloud('A', 'addressbook-v1'),
    queries.account('A').lite,
    queries.contractInfo('B'),
  ];
  // The index serves as the date, so the address book is the oldest with 0 and still has to come
  // first. The others follow by age: 2 before 1.
  for (const [updatedAt, key] of [book, old, young].entries()) queryClient.setQueryData(key, 1, { updatedAt });
  const first = takeSnapshot().clientState.queries;
  expect(first.map(({ queryKey }) => queryKey)).toEqual([book, young, old]);
  // With date 4 this entry overtakes the one dated 2. That one's state is untouched, so the second
  // snapshot must hold the very same object for it.
  queryClient.setQueryData(old, 2, { updatedAt: 4 });
  const [, changed, ...same] = takeSnapshot().clientState.queries;
  expect([changed!.state.data, same[0] === first[1]]).toEqual([2, true]);
});

test('an update of the app takes the answers of the last build, and not the address book', async () => {
  const book = queries.cloud('A', 'addressbook-v1');
  for (const key of [book, queries.account('A').lite]) queryClient.setQueryData(key, 'saved');
  // The snapshot is taken here, while the cache is still full. Its foreign buster lets through
  // only what the user has entered.
  vi.spyOn(clientPersister, 'restoreClient').mockResolvedValue({ ...takeSnapshot(), buster: '27/0.9/1' });
  queryClient.clear();
  // Restoring happens once per process, so a second test in this module that called it would get
  // the finished promise and read nothing.
  await restoreCache();
  expect(allAnswers().map(({ queryKey, state }) => [queryKey, state.data])).toEqual([[book, 'saved']]);
});

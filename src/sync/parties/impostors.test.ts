import { expect, test } from 'vitest';
import { impostorsOf, withPaid } from './impostors';

test('an impostor is whose short address looks the same, in either form', () => {
  const isImpostor = impostorsOf(new Set(['EQBl_friend_9O1w', 'EQAHBwcHBwcHBwcHABIHBwcHBwcHBwcHBwcHBwcHBwcHB-_I']));
  // The last one is "UQAH...7lN" to the user, who knows "UQAH...7IN".
  const thieves = ['EQBl_thief_9O1w', 'EQBI_thief_90lw', 'EQAHBwcHBwcHBwcHLfMHBwcHBwcHBwcHBwcHBwcHBwcHB-SI'];
  expect(thieves.filter(isImpostor)).toEqual(thieves);
  expect(['EQBk_other_9O1w', 'EQBl_friend_9O1w'].filter(isImpostor)).toEqual([]);
});

test('of two who read alike and were first paid by one transaction, neither is taken for the impostor', () => {
  const paid = ['EQBl_friend_9O1w', 'EQBl_thief_9O1w'].map((key) => ({ key, time: 5 }));
  expect([...withPaid(new Map(), paid)].sort()).toEqual(paid.map(({ key }) => key));
});

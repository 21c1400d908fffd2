/*
 * Compares made-up addresses by the look of their first and last four letters, then by how well
 * the user knows each of them.
 */
import { expect, test } from 'vitest';
import { impostorsOf } from './impostors';

test('an impostor is whose short address looks the same, in either form', () => {
  const known = ['EQBl_friend_9O1w', 'EQAHBwcHBwcHBwcHABIHBwcHBwcHBwcHBwcHBwcHBwcHB-_I'];
  const isImpostor = impostorsOf(new Map(known.map((key) => [key, { since: 0, worth: Infinity }])), new Map());
  // The last one is "UQAH...7lN" to the user, who knows "UQAH...7IN".
  const thieves = ['EQBl_thief_9O1w', 'EQBI_thief_90lw', 'EQAHBwcHBwcHBwcHLfMHBwcHBwcHBwcHBwcHBwcHBwcHB-SI'];
  expect(thieves.filter(isImpostor)).toEqual(thieves);
  expect(['EQBk_other_9O1w', 'EQBl_friend_9O1w'].filter(isImpostor)).toEqual([]);
});

// With equal times one needs more than ten times the other's worth. Against dust, 5 > 0.01 × 10
// exposes the thief. Against 40, neither 5 > 400 nor 40 > 50 holds, so nobody is accused.
test.each([
  ['dust', 0.01, [false, true]],
  ['about as much', 40, [false, false]],
])('of two who come within the same second, one who gives %s', (_, worth, expected) => {
  const [friend, thief] = ['EQBl_friend_9O1w', 'EQBl_thief_9O1w'];
  const met = new Map([
    [friend, { since: 1000, worth: 5 }],
    [thief, { since: 1000, worth }],
  ]);
  expect([friend, thief].map(impostorsOf(new Map(), met))).toEqual(expected);
});

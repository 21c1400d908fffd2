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

/*
 * Runs sequences of actions through the recipient field's reducer and checks the target, the
 * domain and the name that is still to be resolved. The sequences cover answers that arrive after
 * the text has changed and picks whose title looks like a domain. A second test covers the
 * cleaning of pasted text.
 */
import { expect, test } from 'vitest';
import type { AddressSearchItem } from '@/navigation/params/settings';
import { Address } from '@/ton/address';
import {
  addressInputReducer,
  cleanInput,
  type InputAction,
  initialAddressInput,
  pickAction,
  unresolvedName,
} from './addressInput';

const address = new Address(0, new Uint8Array(32).fill(1));
/**
 * Two spellings of one account, so a case can tell whether the target was kept as typed or
 * rewritten.
 */
const [bounceable, plain] = [address.toString(), address.toString({ bounceable: false })];
const other = new Address(0, new Uint8Array(32).fill(2)).toString();

const type = (input: string): InputAction => ({ type: 'input', input });
/**
 * The domain is in lower case because the reducer lowers only the typed text before it compares
 * the two.
 */
const resolved: InputAction = { type: 'domain-target', domain: 'alice.ton', target: other };
/**
 * The default title is a valid name on purpose: the pick must still count as resolved, since its
 * target is filled.
 */
const pick = (changes: Partial<AddressSearchItem>) => {
  const addr = { address, isBounceable: false, isTestOnly: false };
  return pickAction({ type: 'contact', title: 'alice.ton', searchable: '', addr, ...changes }, false);
};

// In the late answer case the field holds `boris.ton` when the answer for `alice.ton` comes, so
// the state stays as it was and `boris.ton` is still to be resolved.
test.each<[string, InputAction[], target: string, domain?: string, toResolve?: string]>([
  ['an address stays as it was typed', [type(plain)], plain],
  ['a name waits for its address', [type('Alice.ton')], '', undefined, 'Alice.ton'],
  ['its zone counts in any case', [type('alice.TON'), resolved], other, 'alice.ton'],
  ['a name gets its address', [type('Alice.ton'), resolved], other, 'alice.ton'],
  ['a changed text drops the name', [type('alice.ton'), resolved, type(plain)], plain],
  ['a late answer is dropped', [type('alice.ton'), type('boris.ton'), resolved], '', undefined, 'boris.ton'],
  ['a contact called like a name keeps its address', [type('alice.ton'), resolved, pick({}), resolved], plain],
  ['a known wallet bounces', [pick({ known: true })], bounceable],
])('%s', (_, actions, target, domain, toResolve) => {
  const state = actions.reduce(addressInputReducer, initialAddressInput(''));
  expect([state.target, state.domain, unresolvedName(state)]).toEqual([target, domain, toResolve ?? null]);
});

test('an address loses its blanks, a name those around it, other text only those in front', () => {
  const pasted = [` ${plain}\n`, `${plain.slice(0, 24)}\r\n${plain.slice(24)}`, ' Alice.TON \n', '  two words '];
  expect(pasted.map(cleanInput)).toEqual([plain, plain, 'Alice.TON', 'two words ']);
});

/*
 * Pins down the rules of a contact draft: which lengths are refused, what counts as a change
 * against the stored contact, and which empty fields get saved. The tables run a draft from
 * draftOf, at times altered by withField, through the function under test; nothing is shared but
 * constants.
 */
import { expect, test } from 'vitest';
import { contactOf, draftOf, faultOf, isChanged, requiredFields, withField } from './contactDraft';

const notes = (value: string) => [{ key: 'notes', value }];

test.each([
  [1, 0, null],
  [126, 280, null],
  [0, 0, 'name'],
  [127, 281, 'name'],
  [1, 281, 'notes'],
])('a name of %i characters and a note of %i: the fault is %s', (name, note, fault) => {
  // Both limits are inclusive: 126 and 280 pass, 127 and 281 don't. With both broken the answer is
  // the name, because it is checked first and one fault is reported at a time.
  expect(faultOf({ name: 'n'.repeat(name), fields: notes('x'.repeat(note)) })).toBe(fault);
});

const anna = { name: 'Anna', fields: notes('Sister') };

test.each([
  ['nothing typed', draftOf(anna), anna, false],
  ['another name', { ...draftOf(anna), name: 'Anna ' }, anna, true],
  ['another note', withField(draftOf(anna), 0, ''), anna, true],
  ['the same note again', withField(draftOf(anna), 0, 'Sister'), anna, false],
  ['a stranger', { ...draftOf(null), name: 'Anna' }, null, true],
  ['a contact without a list, which is offered a note', draftOf({ name: 'Anna' }), { name: 'Anna' }, true],
  ['a contact with an empty list', draftOf({ name: 'Anna', fields: [] }), { name: 'Anna', fields: [] }, false],
])('changed: %s', (_what, draft, stored, changed) => {
  expect(isChanged(draft, stored)).toBe(changed);
});

test('empty fields are saved, but not over a contact that the form did not show', () => {
  // A draft made from null already holds one empty note, so the flag alone decides whether that
  // note is kept or dropped.
  const draft = { ...draftOf(null), name: 'Anna' };
  expect(contactOf(draft, false)).toEqual({ name: 'Anna', fields: notes('') });
  expect(contactOf(draft, true)).toEqual({ name: 'Anna', fields: [] });
  expect(contactOf(withField(draft, 0, 'Sister'), true)).toEqual(anna);
  expect(requiredFields).toEqual(notes(''));
});

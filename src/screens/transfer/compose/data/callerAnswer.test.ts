/*
 * Plays out the order of opening confirmations, answering them and leaving the screen, and checks
 * that the caller hears at most one answer. A refusal is held back until the screen is left and no
 * confirmation is pending; an approval is passed on.
 */
import { expect, test } from 'vitest';
import { callerAnswer } from './callerAnswer';

// In the last row the refusal settles the second confirmation, so leaving stays silent until the
// first one answers yes.
test.each([
  ['leave', [false]],
  ['open no', []],
  ['open no leave', [false]],
  ['open no open yes leave', [true]],
  ['open leave', []],
  ['open leave yes', [true]],
  ['open leave no', [false]],
  ['open open no leave yes', [true]],
])('after "%s" the caller has heard %j', (steps, expected) => {
  const heard: boolean[] = [];
  const caller = callerAnswer((ok) => heard.push(ok));
  // Used as a stack: "yes" and "no" answer the confirmation opened last.
  const confirmations: ReturnType<typeof caller.forConfirmation>[] = [];
  for (const step of steps.split(' ')) {
    if (step === 'open') confirmations.push(caller.forConfirmation());
    else if (step === 'leave') caller.leave();
    else confirmations.pop()!(step === 'yes', null);
  }
  expect(heard).toEqual(expected);
});

test('without a caller the confirmation gets no callback to wait for', () =>
  expect(callerAnswer(null).forConfirmation()).toBeUndefined());

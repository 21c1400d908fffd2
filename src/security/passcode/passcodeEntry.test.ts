/*
 * Tests the passcode pad's typing, submitting and clearing with a clock that moves by hand.
 * `setUp` makes a new pad whose owner records each code and replies with the current `answer`.
 * Each test types text, lets time pass, and then looks at the codes and the pad.
 */
import { beforeEach, expect, test } from 'vitest';
import { testClock } from '@/testing/testClock';
import { createPasscodeEntry, PasscodeKey } from './passcodeEntry';

let clock: ReturnType<typeof testClock>;
/**
 * The clock fires timers, but what follows an awaited answer runs in microtasks, so a few turns
 * are given to them.
 */
async function pass(ms: number) {
  clock.pass(ms);
  for (let turn = 0; turn < 5; turn++) await Promise.resolve();
}

let codes: string[];
/**
 * Looked up when a code is handed over, so a test may replace it.
 */
let answer: () => Promise<void>;
const setUp = (withLoader = false) => {
  const pad = createPasscodeEntry(clock.after);
  const owner = {
    passcodeLength: 4,
    withLoader,
    onEntered: (code: string) => {
      codes.push(code);
      return answer();
    },
  };
  const type = (text: string) => {
    for (const key of text) pad.press(key === '<' ? PasscodeKey.Backspace : (key as '1'), owner);
  };
  return { type, digits: () => pad.entry.get().digits, pad };
};

beforeEach(() => {
  clock = testClock();
  codes = [];
  answer = async () => {};
});

test('hands over complete codes, and empties itself after the answer', async () => {
  const { type, digits } = setUp();
  // '<' on the empty pad does nothing; '12' loses its 2, and '234' completes 1234.
  type('<12<234');
  expect(codes).toEqual([]);
  await pass(0);
  expect([codes, digits()]).toEqual([['1234'], '1234']);
  // A fifth digit is cut off, yet the pad is still full, so 1234 goes out again.
  type('9');
  await pass(0);
  expect(codes).toEqual(['1234', '1234']);
  await pass(1499);
  expect(digits()).toBe('1234');
  await pass(1);
  expect(digits()).toBe('');
});

test('a wrong code can be typed anew or mended before it clears', async () => {
  answer = () => Promise.reject(new Error('Wrong'));
  const { type, digits, pad } = setUp();
  type('1234');
  await pass(0);
  expect(pad.entry.get().hasError).toBe(true);
  // The key replaces the wrong code and calls off the clearing, so 5 is still there after 2000 ms.
  type('5');
  await pass(2000);
  expect(pad.entry.get()).toEqual({ digits: '5', hasError: false, isLoading: false });

  type('678');
  await pass(0);
  type('<');
  await pass(2000);
  expect(digits()).toBe('567');
});

test.each([false, true])('takes one code at a time, with a loader: %s', async (withLoader) => {
  let finish = () => {};
  answer = () =>
    new Promise((resolve) => {
      finish = resolve;
    });
  const { type, digits, pad } = setUp(withLoader);
  type('1234');
  await pass(0);
  expect(pad.entry.get().isLoading).toBe(withLoader);
  // Without a loader the pad can be edited to 1235, but that code isn't handed over while the
  // first is unanswered.
  type('<5');
  await pass(0);
  expect([codes, digits()]).toEqual([['1234'], withLoader ? '1234' : '1235']);
  finish();
  await pass(0);
  expect(pad.entry.get().isLoading).toBe(false);
  type('<6');
  await pass(0);
  expect(codes).toHaveLength(2);
});

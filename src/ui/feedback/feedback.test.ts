/*
 * Checks the toast stack, the gate through which a web page reaches it, and the loader, without
 * rendering anything. The tests hand the `after` of a test clock to what they create, so time
 * moves only when they call `pass`. Messages are read back from the stack's entries, while `gone`
 * collects the `onDestroy` calls in the order in which they ran.
 */
import { expect, test } from 'vitest';
import { testClock } from '@/testing/testClock';
import { createLoader } from './loader';
import { processToasterMessage } from './processToasterMessage';
import { createToastStack, ToastDuration, type ToastProps } from './toastStack';

function testToasts() {
  const { after, pass } = testClock();
  const { stack, toaster } = createToastStack(after);
  const gone: string[] = [];
  const toast = (message: string, more?: Partial<ToastProps>): ToastProps => ({
    message,
    type: 'default',
    // `more` is spread after this, so a toast with an `onDestroy` of its own no longer reports to
    // `gone`.
    onDestroy: () => gone.push(message),
    ...more,
  });
  const shown = () => stack.get().entries.map((entry) => entry.toast.message);
  return { stack, toaster, toast, shown, gone, pass };
}

test('toasts stack upwards, go by themselves, and tell it once, whatever took them away', () => {
  const { toaster, toast, shown, gone, pass } = testToasts();
  toaster.push(toast('long', { duration: ToastDuration.LONG }));
  toaster.push(toast('short', { duration: ToastDuration.SHORT }));
  toaster.push(toast('default'));
  expect(shown()).toEqual(['long', 'short', 'default']);

  // SHORT lasts 2000 ms: at 1999 nothing has ended, and one millisecond later only the toast in
  // the middle goes.
  pass(1999);
  expect(gone).toEqual([]);
  pass(1);
  expect(shown()).toEqual(['long', 'default']);
  toaster.pop();
  expect(shown()).toEqual(['long']);
  toaster.show(toast('alone'));
  expect(shown()).toEqual(['alone']);
  toaster.clear();
  toaster.pop();
  // Well beyond the longest duration of 6000 ms, so a timer left over from a popped, replaced or
  // cleared toast would have run by now. Each message must still be in `gone` once.
  pass(60_000);
  expect(gone).toEqual(['short', 'default', 'long', 'alone']);
});

test('a flood of toasts leaves the newest five', () => {
  const { toaster, toast, shown, gone } = testToasts();
  // One push for each letter. The sixth drops 'a' and the seventh drops 'b', since only the last
  // five entries are kept.
  for (const message of 'abcdefg') toaster.push(toast(message));
  expect([gone.join(''), shown().join('')]).toEqual(['ab', 'cdefg']);
});

test('the end of a toast may show the next one, and the last one places them all', () => {
  const { stack, toaster, toast, shown, pass } = testToasts();
  toaster.push(toast('raised', { marginBottom: 90 }));
  // This one ends at 2000 ms, 'raised' only at 3500. Its `onDestroy` pushes while the stack is
  // still being changed, which works because the stack stores the remaining entries before it runs
  // the callbacks; the other way round 'next' would be overwritten. The margin is that of the
  // toast added last: 50, then none.
  toaster.push(toast('first', { duration: 2000, marginBottom: 50, onDestroy: () => toaster.push(toast('next')) }));
  expect(stack.get().marginBottom).toBe(50);
  pass(2000);
  expect(shown()).toEqual(['raised', 'next']);
  expect(stack.get().marginBottom).toBeUndefined();
});

test('a web page shows only what passes for a toast', () => {
  const { toaster, shown } = testToasts();
  // As a page sends it: without arguments there is no member for them.
  const send = (name: unknown, args?: unknown) =>
    processToasterMessage(JSON.parse(JSON.stringify({ data: { name, args } })), toaster);
  const toast = { message: 'Hi', type: 'success' };

  // The schema strips `onDestroy`. If it were kept, the string would be called as a function once
  // `clear` takes this toast away.
  expect(send('toaster.show', { ...toast, duration: 2000, onDestroy: 'dropped' })).toBe(true);
  expect(send('toaster.push', toast)).toBe(true);
  expect(shown()).toEqual(['Hi', 'Hi']);
  // In turn: a duration that isn't one of the three, a missing type, an action that isn't on the
  // list, another prefix, and a name that is no string.
  for (const [name, args] of [
    ['toaster.show', { ...toast, duration: 3000 }],
    ['toaster.show', { message: 'Hi' }],
    ['toaster.constructor', toast],
    ['statusBar.pop', undefined],
    [7, toast],
  ]) {
    expect(send(name, args)).toBe(false);
  }
  expect(send('toaster.pop')).toBe(true);
  expect(shown()).toEqual(['Hi']);
  toaster.clear();
});

test('the loader stays until everyone has let go of it', () => {
  const { after, pass } = testClock();
  const { phase, loader } = createLoader(after);
  const first = loader.show();
  const second = loader.show();
  first();
  // Letting go twice counts once; otherwise this call would close the loader that `second` still
  // holds.
  first();
  expect(phase.get()).toBe('open');
  second();
  expect(phase.get()).toBe('closed');
  // Closing has called off the timer, which would otherwise turn a closed loader 'dismissable'.
  pass(60_000);
  expect(phase.get()).toBe('closed');
});

test('a tap closes a loader 2500 ms after this opening, and whoever asks next has one of their own', () => {
  const { after, pass } = testClock();
  const { phase, loader, dismiss } = createLoader(after);
  const first = loader.show();
  pass(1000);
  first();
  pass(1000);
  // Opened at 2000 ms on the clock. A timer left from the first opening would fire at 2500; the
  // right one fires at 4500, so at 4499 a tap still does nothing.
  const second = loader.show();
  pass(2499);
  dismiss();
  expect(phase.get()).toBe('open');
  pass(1);
  expect(phase.get()).toBe('dismissable');
  dismiss();
  expect(phase.get()).toBe('closed');

  const third = loader.show();
  // The tap has already dropped this request, so letting go of it late must not close the loader
  // of `third`.
  second();
  expect(phase.get()).toBe('open');
  third();
  expect(phase.get()).toBe('closed');
});

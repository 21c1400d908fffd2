/*
 * Moves faked clocks past the hour that a new phrase is kept, and checks when the same words come
 * back and when others are made. The phrase lives in module memory and the mark that words were
 * shown lives in storage, so both are emptied after each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { storage } from '@/core/stores/storage';
import { forgetIfNew, forgetNewPhrase, newPhrase, replacesShownPhrase, showNewPhrase } from './newPhrase';

// Timers stay real, so making a phrase can finish while the faked clocks stand still.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date', 'performance'] }));
afterEach(() => {
  vi.useRealTimers();
  forgetNewPhrase();
  storage.clearAll();
});

const pass = (minutes: number) => void vi.advanceTimersByTime(minutes * 60_000);

test('the words stay while a page shows them, and for an hour after that', async () => {
  // Both calls come before any words exist and have to share one pending making.
  const [phrase, same] = await Promise.all([newPhrase(), newPhrase()]);
  expect(same).toBe(phrase);
  pass(59);
  expect(await newPhrase()).toBe(phrase);
  const end = showNewPhrase(phrase);
  // Ten hours on the screen count for nothing, since the hour starts only when the page ends.
  pass(600);
  expect(await newPhrase()).toBe(phrase);
  end();
  pass(59);
  expect(await newPhrase()).toBe(phrase);
  pass(2);
  const next = await newPhrase();
  expect(next).not.toBe(phrase);

  // A page that has stayed open says nothing of words that aren't its own.
  pass(59);
  // Had this restarted the count, the newer words would be 2 minutes old below and stay;
  // untouched, they are 61 and go.
  showNewPhrase(phrase)();
  pass(2);
  expect(await newPhrase()).not.toBe(next);
});

test('the hour passes while the clock is set back, and while the phone sleeps', async () => {
  const phrase = await newPhrase();
  vi.setSystemTime(Date.now() - 7_200_000);
  pass(59);
  expect(await newPhrase()).toBe(phrase);
  pass(2);
  const next = await newPhrase();
  expect(next).not.toBe(phrase);
  // 61 minutes on the wall clock alone, as after sleep.
  vi.setSystemTime(Date.now() + 3_660_000);
  expect(await newPhrase()).not.toBe(next);
});

test('the words of a stored wallet are forgotten, until it is taken back', async () => {
  const phrase = await newPhrase();
  forgetIfNew('another phrase')();
  expect(await newPhrase()).toBe(phrase);
  const end = showNewPhrase(phrase);
  const keepAgain = forgetIfNew(phrase);
  keepAgain();
  expect(await newPhrase()).toBe(phrase);

  forgetIfNew(phrase);
  // The page ends after its words were forgotten, and must not bring them back.
  end();
  expect(await newPhrase()).not.toBe(phrase);
});

test('words are known to replace others that were shown, until a wallet of new ones is stored and not taken back', async () => {
  const isReplacement = async () => {
    await newPhrase();
    return replacesShownPhrase();
  };
  expect(await isReplacement()).toBe(false);
  showNewPhrase(await newPhrase())();
  // The words shown are the very ones still kept, so nothing is replaced.
  expect(await isReplacement()).toBe(false);
  // As when the app ends.
  forgetNewPhrase();
  expect(await isReplacement()).toBe(true);

  showNewPhrase(await newPhrase())();
  const keepAgain = forgetIfNew(await newPhrase());
  expect(await isReplacement()).toBe(false);
  keepAgain();
  expect(await isReplacement()).toBe(false);
  forgetNewPhrase();
  expect(await isReplacement()).toBe(true);
});

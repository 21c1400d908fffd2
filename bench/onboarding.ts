/*
 * Makes a new wallet seven times and reports the middle values of two things: how long the phrase
 * takes, and the longest pause between frames meanwhile. `watch` notes both kinds of times inside
 * the page, on the same clock.
 */
import { median, row } from './shared/report';
import { openPages } from './shared/stage';

declare global {
  /** When each frame began, and each of the short derivations of which a phrase takes some 256. */
  var frameTimes: number[];
  var tries: number[];
}

/**
 * Runs in the page before its own scripts, and anew for each document, so every run starts with
 * empty lists.
 */
function watch() {
  globalThis.frameTimes = [];
  globalThis.tries = [];
  const note = (at: number) => {
    frameTimes.push(at);
    requestAnimationFrame(note);
  };
  requestAnimationFrame(note);
  const { deriveBits } = crypto.subtle;
  crypto.subtle.deriveBits = (algorithm, ...rest) => {
    if (typeof algorithm === 'object' && 'iterations' in algorithm) tries.push(performance.now());
    // The browser's method throws if called without its own object as `this`.
    return deriveBits.call(crypto.subtle, algorithm, ...rest);
  };
}

const pages = await openPages();
const page = await pages.newPage();
await page.addInitScript(watch);

const runs: { gap: number; ms: number }[] = [];
for (let run = 0; run < 7; run++) {
  await pages.open(page, 'app');
  await page.evaluate(() => localStorage.setItem('quillon/default/terms_accepted', 'true'));
  await page.getByText('Get a new wallet').click();
  await page.getByText('Continue').click();
  await page.getByText('OK, I saved it').waitFor();
  runs.push(
    await page.evaluate(() => {
      const [start, end] = [tries[0]!, tries.at(-1)!];
      // Begins with the frame that was under way at `start`, and allows one more frame after
      // `end`.
      const during = frameTimes.filter((at, index) => (frameTimes[index + 1] ?? at) >= start && at <= end + 17);
      const gaps = during.slice(1).map((at, index) => at - during[index]!);
      return { gap: Math.max(...gaps), ms: end - start };
    }),
  );
}
/**
 * A gap of 50 ms gives 3.
 */
const gap = Math.round(median(runs.map(({ gap }) => gap)) / (1000 / 60));
row('Longest gap while a phrase is made, in frames', gap);
row('Time to make a phrase, in ms', Math.round(median(runs.map(({ ms }) => ms))));
await pages.close();

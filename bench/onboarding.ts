import { chromium } from '@playwright/test';
import { needChromium } from '../scripts/chromium';
import { servePages } from '../scripts/servePages';

declare global {
  /** When each frame began, and each of the short derivations of which a phrase takes some 256. */
  var frameTimes: number[];
  var tries: number[];
}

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
    return deriveBits.call(crypto.subtle, algorithm, ...rest);
  };
}

const served = await servePages();
const browser = await chromium.launch({ executablePath: needChromium(), args: ['--no-sandbox'] });
const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
// The script runner names functions through a helper that pages don't have.
await page.addInitScript('globalThis.__name = (named) => named');
await page.addInitScript(watch);

const runs: { gap: number; ms: number }[] = [];
for (let run = 0; run < 7; run++) {
  await page.goto(`${served.url}/app`, { timeout: 0 });
  await page.evaluate(() => localStorage.setItem('quillon/default/terms_accepted', 'true'));
  await page.getByText('Get a new wallet').click();
  await page.getByText('Continue').click();
  await page.getByText('OK, I saved it').waitFor();
  runs.push(
    await page.evaluate(() => {
      const [start, end] = [tries[0]!, tries.at(-1)!];
      const during = frameTimes.filter((at, index) => (frameTimes[index + 1] ?? at) >= start && at <= end + 17);
      const gaps = during.slice(1).map((at, index) => at - during[index]!);
      return { gap: Math.max(...gaps), ms: end - start };
    }),
  );
}
const median = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1]!;
const gap = Math.round(median(runs.map(({ gap }) => gap)) / (1000 / 60));
console.log('longest gap while a phrase is made, in frames'.padEnd(56), gap);
console.log('time to make a phrase, in ms'.padEnd(56), Math.round(median(runs.map(({ ms }) => ms))));
await browser.close();
await served.close();

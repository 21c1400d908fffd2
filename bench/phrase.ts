/*
 * Counts how many word fields one key redraws while a phrase is typed, then looks for long pauses
 * while the page draws a new phrase. The first part relies on focus: typing starts in the first
 * field, and Enter comes after the letters.
 */
import { noteCommits, takeDrawn } from './shared/commits';
import { row } from './shared/report';
import { openPages } from './shared/stage';

const pages = await openPages({ isDevelopment: true });
const page = await pages.newPage();
await noteCommits(page);
await pages.open(page, 'app');
await page.waitForFunction(() => globalThis.testHook?.stack().length === 1);
await page.evaluate(() => testHook.open('WalletImport'));
await page.getByRole('textbox').first().click();

const drawnFields = async () => (await takeDrawn(page)).filter((name) => name === 'WordInput').length;

/** Fields drawn by the key that draws most. */
async function drawnBy(...keys: string[]): Promise<number> {
  const counts: number[] = [];
  for (const key of keys) {
    await page.waitForTimeout(100);
    // Drops what was drawn before the key.
    await drawnFields();
    await page.keyboard.press(key);
    await page.waitForTimeout(100);
    counts.push(await drawnFields());
  }
  return Math.max(...counts);
}

// Proves that drawing is recorded at all; else a count of 0 below would say nothing. It also
// clears the record.
if ((await drawnFields()) < 24) throw new Error('The first drawing of the fields was not seen');
// The spread makes four keys of the word.
row('Fields redrawn by one keystroke in the phrase entry', await drawnBy(...'hosp'));
row('Fields redrawn by Return, which goes on to the next', await drawnBy('Enter'));

await pages.open(page, 'ton');
const pauses = await page.evaluateHandle(() => {
  const pauses: number[] = [];
  const note = (list: PerformanceObserverEntryList) => pauses.push(...list.getEntries().map((entry) => entry.duration));
  new PerformanceObserver(note).observe({ type: 'longtask' });
  return pauses;
});
await page.getByRole('button', { name: 'Draw a new phrase' }).click();
await page.getByText(/^V5R1: EQ/).waitFor();
// Without the 0, an empty list would give -Infinity.
row('Longest pause over 50 ms while a phrase is drawn, in ms', Math.max(0, ...(await pauses.jsonValue())));
await pages.close();

/*
 * Counts how many of 500 rows are drawn again after one change and after a toast, from a counter
 * that the page keeps.
 */
import { row } from './shared/report';
import { openPages } from './shared/stage';

const pages = await openPages({ isDevelopment: true });
const page = await pages.newPage();
await pages.open(page, 'rows');
await page.getByText('Row 500').waitFor();

async function drawnBy(cause: 'changeOne' | 'showToast'): Promise<number> {
  const before = await page.evaluate(() => rowsHook.drawn);
  // A lower count means the first drawing isn't over, and its rest would be charged to the cause.
  if (before < 500) throw new Error('The first drawing of the rows was not seen');
  await page.evaluate((cause) => rowsHook[cause](), cause);
  await page.waitForTimeout(500);
  return (await page.evaluate(() => rowsHook.drawn)) - before;
}

row('Rows of 500 drawn again when one changes', await drawnBy('changeOne'));
row('Rows of 500 drawn again when a toast appears', await drawnBy('showToast'));
await pages.close();

import { chromium } from '@playwright/test';
import type { RowsHook } from '../e2e/pages/rows';
import { needChromium } from '../scripts/chromium';
import { servePages } from '../scripts/servePages';

declare global {
  var rowsHook: RowsHook;
}

const served = await servePages({ isDevelopment: true });
const browser = await chromium.launch({ executablePath: needChromium(), args: ['--no-sandbox'] });
const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
await page.goto(`${served.url}/rows`, { timeout: 0 });
await page.getByText('Row 500').waitFor();

async function drawnBy(cause: 'changeOne' | 'showToast'): Promise<number> {
  const before = await page.evaluate(() => rowsHook.drawn);
  if (before < 500) throw new Error('The first drawing of the rows was not seen');
  await page.evaluate((cause) => rowsHook[cause](), cause);
  await page.waitForTimeout(500);
  return (await page.evaluate(() => rowsHook.drawn)) - before;
}

console.log('rows of 500 drawn again when one changes'.padEnd(56), await drawnBy('changeOne'));
console.log('rows of 500 drawn again when a toast appears'.padEnd(56), await drawnBy('showToast'));
await browser.close();
await served.close();

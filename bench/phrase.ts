import { chromium } from '@playwright/test';
import type { TestHook } from '../e2e/pages/app';
import { needChromium } from '../scripts/chromium';
import { servePages } from '../scripts/servePages';
import { noteCommits, takeDrawn } from './shared/commits';

declare global {
  var testHook: TestHook;
}

// Only a development build names components.
const served = await servePages({ isDevelopment: true });
const browser = await chromium.launch({ executablePath: needChromium(), args: ['--no-sandbox'] });
const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
await noteCommits(page);
await page.goto(`${served.url}/app`, { timeout: 0 });
await page.waitForFunction(() => globalThis.testHook?.stack().length === 1);
await page.evaluate(() => testHook.open('WalletImport'));
await page.getByRole('textbox').first().click();

const drawnFields = async () => (await takeDrawn(page)).filter((name) => name === 'WordInput').length;

/** Fields drawn by the key that draws most. */
async function drawnBy(...keys: string[]): Promise<number> {
  const counts: number[] = [];
  for (const key of keys) {
    await page.waitForTimeout(100);
    await drawnFields();
    await page.keyboard.press(key);
    await page.waitForTimeout(100);
    counts.push(await drawnFields());
  }
  return Math.max(...counts);
}

if ((await drawnFields()) < 24) throw new Error('The first drawing of the fields was not seen');
console.log('fields redrawn by one keystroke in the phrase entry'.padEnd(56), await drawnBy(...'hosp'));
console.log('fields redrawn by Return, which goes on to the next'.padEnd(56), await drawnBy('Enter'));
await browser.close();
await served.close();

import { rm } from 'node:fs/promises';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { listForms, openForm } from '../e2e/support/everyScreen';
import { openFullPhone } from '../e2e/support/fullPhone';
import { connectAgain, openLedgerHome } from '../e2e/support/hardware';
import { hostRules, startLocalnet } from '../localnet/start';
import { newPage, openBrowser, phone } from './browser';
import { root } from './run';
import { servePages } from './servePages';

// Takes a picture of every screen in both palettes, and once more on a short phone in German: all, or those whose route
// holds one of the given words, as in `npm run screens:pictures Staking Transfer`.

const folder = join(root, 'dist/screens');
const words = process.argv.slice(2);

await rm(folder, { recursive: true, force: true });
const pages = await servePages();

/** The app takes up a palette once it has lasted for 300 ms. */
async function changePalette(page: Page, colorScheme: 'light' | 'dark'): Promise<void> {
  await page.emulateMedia({ colorScheme });
  await page.waitForTimeout(500);
}

async function takePictures(name: string, viewport: typeof phone, language: string, isHardware = false): Promise<void> {
  const localnet = await startLocalnet({ port: 0 });
  const browser = await openBrowser(hostRules(localnet.urls));
  const page = await newPage(browser, { viewport, locale: 'en-US', deviceScaleFactor: 2 });
  // The PIN pad's helper turns the clock on.
  await page.clock.install();
  const openPage = async (name: string): Promise<Page> => {
    await page.goto(`${pages.url}/${name}`, { timeout: 0 });
    if (name === 'app') await page.waitForFunction(() => 'testHook' in window);
    return page;
  };
  if (isHardware) {
    await openLedgerHome(openPage);
    await page.evaluate(() => testHook.openForm(['LedgerSignTransfer', 'plain']));
    await connectAgain(page);
  } else {
    await openFullPhone(localnet, openPage);
    // Only now, since the phone is set up by its English texts.
    await page.evaluate((code) => localStorage.setItem('quillon/persistence/languageState', code), language);
    await openPage('app');
  }

  for (const form of await listForms(page, isHardware)) {
    if (words.length > 0 && !words.some((word) => form[0].includes(word))) continue;
    await openForm(page, form).catch((error) => console.log(...form, `${error}`.split('\n')[0]));
    for (const colorScheme of ['light', 'dark'] as const) {
      await changePalette(page, colorScheme);
      await page.screenshot({ path: join(folder, name, colorScheme, `${form.join('-')}.png`) });
    }
    // A web page inside the next screen keeps the palette that it was opened with.
    await changePalette(page, 'light');
    await page.evaluate((home) => testHook.replaceAll(home), isHardware ? ('LedgerApp' as const) : ('Home' as const));
  }
  await browser.close();
  await localnet.close();
}

await Promise.all([
  takePictures('phone', phone, 'en').then(() => takePictures('phone', phone, 'en', true)),
  takePictures('short-german', { width: 320, height: 568 }, 'de'),
]);
await pages.close();
console.log(folder);

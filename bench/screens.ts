/*
 * Counts the app's own modules that run before the first screen, once without a wallet and once
 * with one, and then the redraws of the root while screens open and close. `start` gives each case
 * a fresh page and prints its row.
 */
import type { Page } from '@playwright/test';
import { Address } from '@/ton/address';
import { rememberWallets } from '../e2e/support/device';
import { stack } from '../e2e/support/screen';
import { noteCommits, takeDrawn } from './shared/commits';
import { noteModules, ownModules } from './shared/modules';
import { row } from './shared/report';
import { openPages } from './shared/stage';

const pages = await openPages({ isDevelopment: true });

async function start(wallets: readonly string[]): Promise<Page> {
  const page = await pages.newPage();
  page.on('pageerror', (error) => console.error(error));
  // Must precede the opening, as the app decides on its first screen while it starts.
  if (wallets.length > 0) await rememberWallets(page, wallets);
  await noteCommits(page);
  await noteModules(page);
  await pages.open(page, 'app');
  await page.waitForFunction(() => globalThis.testHook?.stack().length === 1);
  const [first] = await stack(page);
  row(`Own modules run until "${first}" is drawn`, (await ownModules(page)).length);
  return page;
}

await start([]);
const page = await start([new Address(0, new Uint8Array(32)).toString()]);
await page.waitForTimeout(1000);
const drawnRoots = async () => (await takeDrawn(page)).filter((name) => name === 'Navigation').length;
// Reading the count also clears it, so the first drawing isn't part of the result below.
if ((await drawnRoots()) === 0) throw new Error('The first drawing of the root was not seen');
await page.evaluate(async () => {
  // The pause keeps two changes of screen from falling into one redraw.
  const settle = () => new Promise((done) => setTimeout(done, 100));
  for (let count = 0; count < 10; count++) {
    testHook.open('Security');
    await settle();
    testHook.open('Home');
    await settle();
  }
});
row('Redraws of the root while ten screens open and close', await drawnRoots());
await pages.close();

/*
 * Measures what Solana costs the app in script size, redrawing and requests. It first looks for
 * the Solana libraries in the scripts of the first screen, then follows one walk through the
 * published build to see when they are fetched. The other two measurements use a second page over
 * the same local network: one counts what a growing balance redraws, the other which requests
 * three quick changes cause. The functions run in a fixed order, since each relies on the state
 * that the one before leaves.
 */
import { gzipSync } from 'node:zlib';
import { fillDevice } from '../e2e/support/device';
import { findRow, openHistory, readAll } from '../e2e/support/history';
import { button, press } from '../e2e/support/screen';
import { samplePhrase } from '../localnet/sample';
import { solanaPeople } from '../localnet/solana/seed';
import { mints } from '../localnet/solana/tokens';
import { buildWeb } from '../scripts/bundle';
import { serveApp } from '../scripts/serve';
import { noteCommits, takeDrawn } from './shared/commits';
import { firstScreenScripts } from './shared/firstScreen';
import { row } from './shared/report';
import { countOf, openStage } from './shared/stage';

/**
 * Recognizes the libraries by a piece of their error text, which is still there in a built script.
 */
const isKit = (source: string) => source.includes('Solana error #');
/**
 * Each script is compressed by itself, as separate files are, and the sizes are then added.
 */
const kilobytes = (sources: string[]) => Math.round(sources.reduce((sum, one) => sum + gzipSync(one).length, 0) / 1000);

const first = (await firstScreenScripts()).map(({ source }) => source);
row('', 'measured', 'expected');
row("Scripts of the first screen with Solana's libraries", first.filter(isKit).length, 0);
row('The same: their gzipped size, KB', kilobytes(first.filter(isKit)), 0);
row('All scripts of the first screen, gzipped, KB', kilobytes(first));

const published = await serveApp(buildWeb);
const stage = await openStage();
const { control } = stage.localnet;
const page = await stage.newPage();
const openPage = (name: string) => stage.open(page, name);
const address = solanaPeople.me.address;

/** Only the published build is split into files. It has an origin of its own, so the device is copied there. */
async function measureLoading() {
  const device = await page.evaluate(() => ({ ...localStorage }));
  const phone = await stage.newPage();
  // Runs before the page's own scripts, so the app finds the copied wallet when it starts.
  await phone.addInitScript((device) => void Object.assign(localStorage, device), device);
  const scripts: Promise<string>[] = [];
  // Waits for the bodies of all scripts fetched so far. The list is never emptied, so the later
  // count includes the earlier one.
  const kitFiles = async () => (await Promise.all(scripts)).filter(isKit);
  phone.on('response', (response) => {
    if (response.url().endsWith('.js')) scripts.push(response.text());
  });

  await phone.goto(published.url, { timeout: 0 });
  await openHistory(phone);
  await (await findRow(phone, 'SOL')).click();
  await press(phone, 'Close');
  await phone.getByRole('tab', { name: 'Home' }).click();
  await button(phone, 'Savings').first().click();
  await button(phone, /^Solana/).click();
  await (await findRow(phone, /^Sent/)).click();
  await button(phone, 'Send again').waitFor();
  row('From home through history to a preview: requests for them', (await kitFiles()).length, 0);

  await press(phone, 'Send again');
  await press(phone, 'Continue');
  // The fee appearing is the sign that the confirmation has loaded.
  await phone.getByText('0.000005 SOL').waitFor();
  row('On to a confirmation: requests for them', (await kitFiles()).length, 1);
  row('The same: their gzipped size, KB', kilobytes(await kitFiles()));
  await phone.close();
}

async function measureTicks() {
  // So much that every tick changes a digit.
  await control.fundSolana({ address, amount: '1000000000000', mint: mints.usdy });
  await openPage('app');
  await button(page, 'Savings').first().click();
  await button(page, /^US Dollar Yield/).click();
  // Waits until the requests stop, so that drawing the screen for the first time isn't counted
  // among the ticks.
  await stage.requestsAfter(() => findRow(page, 'USDY'));
  await takeDrawn(page);
  await page.waitForTimeout(10_000);
  const drawn = await takeDrawn(page);
  const timesOf = (component: string) => drawn.filter((name) => name === component).length;
  row('Ten seconds of USDY: ticks drawn', timesOf('GrowingValue'), 10);
  row('The same: history rows drawn', timesOf('MovementRow'), 0);
  row('The same: all components drawn', drawn.length);
  // Goes back to where `measureChanges` looks for the Solana button.
  await press(page, 'Back');
}

async function measureChanges() {
  await button(page, /^Solana/).click();
  await readAll(page);
  // The first block that the app hears of has all histories read again, and it only counts on from the one before.
  await stage.requestsAfter(() => control.blocks({ count: 2 }));
  // One entry for each history request: undefined for the first page, a cursor for an older one.
  const cursors: (string | undefined)[] = [];
  page.on('request', (request) => {
    if (request.method() !== 'POST' || !request.url().includes('/solana/transactions/')) return;
    cursors.push(request.postDataJSON().before);
  });
  const requests = await stage.requestsAfter(async () => {
    // The first two waits add up to 1.8 seconds, which puts the three changes close together. The
    // last leaves 6 seconds for requests that come late.
    for (const wait of [900, 900, 6000]) {
      await control.fundSolana({ address, amount: '1000000000' });
      await control.blocks();
      await page.waitForTimeout(wait);
    }
  });
  row('Three changes within 2 s: requests for the balance', countOf(requests, '/solana/account/'), 1);
  row('The same: requests for the holdings', countOf(requests, '/solana/tokens/'), 1);
  row('The same: requests for the first page of the history', cursors.filter((before) => !before).length, 1);
  row('The same: requests for older pages', cursors.filter(Boolean).length, 0);
  row("The same: requests for the history tab's first page", countOf(requests, '/transactions/v3'), 1);
}

try {
  // Must come before the pages are loaded, or `takeDrawn` has nothing to read.
  await noteCommits(page);
  await fillDevice(openPage, { wallets: [{ phrase: samplePhrase }] });
  await measureLoading();
  await measureTicks();
  await measureChanges();
} finally {
  // Closes the browser and both servers even if a measurement throws.
  await Promise.all([stage.close(), published.close()]);
}

import { gzipSync } from 'node:zlib';
import { fillDevice } from '../e2e/support/device';
import { findRow, openHistory, readAll } from '../e2e/support/history';
import { button, press } from '../e2e/support/screen';
import { samplePhrase } from '../localnet/sample';
import { solanaPeople } from '../localnet/solana/seed';
import { mints } from '../localnet/solana/tokens';
import { noteCommits, takeDrawn } from './shared/commits';
import { firstScreenScripts } from './shared/firstScreen';
import { row } from './shared/report';
import { countOf, openStage } from './shared/stage';

const isKit = (source: string) => source.includes('Solana error #');
const kilobytes = (sources: string[]) => Math.round(sources.reduce((sum, one) => sum + gzipSync(one).length, 0) / 1000);

const first = (await firstScreenScripts()).map(({ source }) => source);
row('', 'measured', 'expected');
row("Scripts of the first screen with Solana's libraries", first.filter(isKit).length, 0);
row('The same: their gzipped size, KB', kilobytes(first.filter(isKit)), 0);
row('All scripts of the first screen, gzipped, KB', kilobytes(first));

const stage = await openStage();
const { control } = stage.localnet;
const page = await stage.newPage();
const openPage = (name: string) => stage.open(page, name);
const address = solanaPeople.me.address;

const scripts: Promise<string>[] = [];
const kitFiles = async () => (await Promise.all(scripts)).filter(isKit);
/** The cursors of all requests for the history of SOL. */
const cursors: (string | undefined)[] = [];
page.on('request', (request) => {
  if (request.method() !== 'POST' || !request.url().includes('/solana/transactions/')) return;
  cursors.push(request.postDataJSON().before);
});

try {
  await noteCommits(page);
  // So much that every tick changes a digit.
  await control.fundSolana({ address, amount: '1000000000000', mint: mints.usdy });
  await fillDevice(openPage, { wallets: [{ phrase: samplePhrase }] });
  page.on('response', (response) => {
    if (response.url().endsWith('.js')) scripts.push(response.text());
  });
  await openPage('app');
  await openHistory(page);
  await (await findRow(page, 'SOL')).click();
  await press(page, 'Close');
  await page.getByRole('tab', { name: 'Home' }).click();
  await button(page, 'Savings').first().click();

  await button(page, /^US Dollar Yield/).click();
  await stage.requestsAfter(() => findRow(page, 'USDY'));
  await takeDrawn(page);
  await page.waitForTimeout(10_000);
  const drawn = await takeDrawn(page);
  await press(page, 'Back');

  await button(page, /^Solana/).click();
  await readAll(page);
  await stage.requestsAfter(async () => {});
  cursors.length = 0;
  const requests = await stage.requestsAfter(async () => {
    for (const wait of [900, 900, 6000]) {
      await control.fundSolana({ address, amount: '1000000000' });
      await control.solanaSlots({ count: 1 });
      await page.waitForTimeout(wait);
    }
  });

  await (await findRow(page, /^Sent/)).click();
  await button(page, 'Send again').waitFor();
  row('From home through both histories to a preview: requests for them', (await kitFiles()).length, 0);
  await press(page, 'Send again');
  await press(page, 'Continue');
  await page.getByText('0.000005 SOL').waitFor();
  row('On to a confirmation: requests for them', (await kitFiles()).length, 1);
  row('The same: their gzipped size, KB', kilobytes(await kitFiles()));

  row('Three changes within 2 s: requests for the balance', countOf(requests, '/solana/account/'), 1);
  row('The same: requests for the holdings', countOf(requests, '/solana/tokens/'), 1);
  row('The same: requests for the first page of the history', cursors.filter((before) => !before).length, 1);
  row('The same: requests for older pages', cursors.filter(Boolean).length, 0);
  row("The same: requests for the history tab's first page", countOf(requests, '/transactions/v3'), 1);

  const timesOf = (component: string) => drawn.filter((name) => name === component).length;
  row('Ten seconds of USDY: ticks drawn', timesOf('GrowingValue'), 10);
  row('The same: history rows drawn', timesOf('MovementRow'), 0);
  row('The same: all components drawn', drawn.length);
} finally {
  await stage.close();
}

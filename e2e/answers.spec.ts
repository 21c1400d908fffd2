/*
 * Checks in a browser that what the app has cached survives failing servers. The first test fills
 * the cache by opening one screen after another, then replaces the services' answers with three
 * useless ones in turn and compares the cache by key. The second lets one endpoint fail a single
 * time around a given piece of work and compares what the page shows before and after. In both,
 * the good state has to be recorded before the failure starts, since that record is the
 * expectation.
 */
import type { Page } from '@playwright/test';
import { sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { fillDevice, leaveFor } from './support/device';
import { listForms } from './support/everyScreen';
import { openFullPhone } from './support/fullPhone';
import { expectTop, openHistory, textsInSight } from './support/history';
import { expect, test } from './support/localnet';
import { isOfServices } from './support/outage';
import { composePayment, pay } from './support/send';

test.describe.configure({ timeout: 240_000 });

/** Of an account the chain tells, and the app never asks again for a web app that the catalogue has described. */
const mayChange = (key: string) => /"(lite|appData)"]$/.test(key);

/** Opens every screen for long enough to have its answers read. */
async function fillCache(page: Page): Promise<void> {
  // The second argument and the route names come from the support code; each entry is a tuple that
  // starts with its route.
  const forms = (await listForms(page, false)).filter(([route]) => route !== 'AIChatTab');
  await page.evaluate(async (forms) => {
    for (const form of forms) {
      await testHook.openForm(form);
      await new Promise((resolve) => setTimeout(resolve, 100));
      testHook.back();
      // If going back leaves more than one screen, the stack is reset, so that the next form opens
      // on top of Home alone.
      if (testHook.stack().length > 1) testHook.replaceAll('Home');
    }
  }, forms);
}

test('whatever the servers answer while they are down, the app knows what it knew', async ({
  localnet,
  openPage,
  page,
}) => {
  // No screen stays for long enough to move.
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await openFullPhone(localnet, openPage);
  const address = `${sampleWallets.v4R2.wallet.address}`;
  await localnet.control.cardPayment({ address, amount: '12.50', currency: 'EUR', merchant: 'Corner Bakery' });
  await fillCache(page);
  await localnet.control.pace({ ms: 0 });
  // Declared outside the handler because the handler reads it at each request: the loop below
  // assigns a new value and the one route then serves that.
  let answer = {};
  await page.route(isOfServices, (route) =>
    route.fulfill({ ...answer, headers: { 'access-control-allow-origin': '*' } }),
  );

  const known = Object.entries(await page.evaluate(() => testHook.cached())).filter(([key]) => !mayChange(key));
  // Without a lower bound, an empty cache would leave nothing to compare and the test would pass.
  expect(known.length).toBeGreaterThan(90);
  for (answer of [{ status: 503 }, { body: '<html>Back soon</html>' }, { json: { ok: false } }]) {
    await page.evaluate(() => testHook.askAgain());
    const now = await page.evaluate(() => testHook.cached());
    // A key that has vanished reads as undefined and so counts as changed. Keys that are new are
    // not looked at.
    const changed = known.filter(([key, text]) => now[key] !== text);
    expect(
      changed.map(([key, text]) => `${key}: ${text} is now ${now[key]}`),
      JSON.stringify(answer),
    ).toEqual([]);
  }
});

test('one failure of the relay changes neither a row of the history nor an open confirmation', async ({
  localnet,
  openPage,
}) => {
  await fillDevice(openPage, { wallets: [{ phrase: samplePhrase }] });
  const page = await openPage('app');
  // The lookahead skips a token whose name goes on with SCAM after "USDT ", so the pattern picks
  // the other one.
  const payment = { to: 'alice.ton', asset: /^USDT (?!SCAM)/, amount: '5' };
  /** The relay's terms are asked for again after a minute. */
  const failOnce = async (work: () => Promise<unknown>) => {
    await localnet.control.fault({ path: '/gasless/mainnet/config', status: 503 });
    // The wait is set up before the work starts; the other way round, a quick response could pass
    // unseen and the wait would hang.
    await Promise.all([page.waitForResponse(/gasless\/mainnet\/config/), work()]);
    await page.clock.runFor(1000);
  };

  await pay(page, payment);
  await openHistory(page);
  await expectTop(page, /^Token transfer-5 USDT/);
  const rows = await textsInSight(page);
  // The page starts two minutes ahead, beyond the minute after which the terms are asked for
  // again, so the failing request is sure to be made.
  await failOnce(() => openPage('app', { at: new Date(Date.now() + 120_000) }));
  await openHistory(page);
  // Any text will do here: it only holds the comparison back until the list has a first row.
  await expectTop(page, /./);
  expect(await textsInSight(page)).toEqual(rows);

  await page.getByRole('tab', { name: 'Home' }).click();
  await composePayment(page, payment);
  const fee = page.getByRole('group', { name: 'Gas fee' });
  await expect(fee).toContainText('0.05 USDT');
  await failOnce(() => leaveFor(page, 2));
  await expect(fee).toContainText('0.05 USDT');
  await expect(page.getByRole('switch', { name: 'Pay gas fee in USDT' })).toBeChecked();
});

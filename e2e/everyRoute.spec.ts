import type { Page } from '@playwright/test';
import type { ScreenForm } from './pages/app';
import { switchMode } from './support/card';
import { findCramped, findMute, listForms, openForm } from './support/everyScreen';
import { openFullPhone } from './support/fullPhone';
import { connectAgain, openLedgerHome } from './support/hardware';
import { expect, test } from './support/localnet';

test.describe.configure({ timeout: 240_000 });

const PARTS = 3;

/**
 * What the browser says of test pages, of a machine without a camera, and of a TON server that lacks the newest block. The
 * exchange doesn't know the made-up orders.
 */
const harmless =
  /favicon|allow-scripts and allow-same-origin|scanner:camera|Order not found|404 \(Not Found\) \S+:440[12]\/block\//;

/** A chip is 32 points high, and has 4 more on each side. */
const chip = /takes touches on 40 points/;

/** An extension's screen offers to install it first. */
const leadsTo: Partial<Record<string, string>> = { App: 'Install' };

const backgrounds = { light: 'rgb(255, 255, 255)', dark: 'rgb(0, 0, 0)' };

/** The app takes another palette only once the system has kept to it for a moment. */
async function paint(page: Page, colorScheme: keyof typeof backgrounds): Promise<void> {
  await page.emulateMedia({ colorScheme });
  await expect(page.locator('body')).toHaveCSS('background-color', backgrounds[colorScheme]);
}

/** Opens each screen in one palette, and draws it in the other. What is wrong with any of them comes as one list. */
async function lookAt(page: Page, forms: ScreenForm[]): Promise<void> {
  const faults: string[] = [];
  let current = '';
  const note = (fault: string) => {
    if (!harmless.test(fault)) faults.push(`${current}: ${fault}`);
  };
  page.on('console', (message) => {
    if (['error', 'warning'].includes(message.type())) note(`${message.text()} ${message.location().url}`);
  });
  const [home] = await page.evaluate(() => testHook.stack());

  for (const [index, form] of forms.entries()) {
    current = form.join(' ');
    await openForm(page, form).catch((error) => note(`${error}`.split('\n')[0]!));
    const names = await page.evaluate(() => testHook.inFront());
    if (!names.includes(leadsTo[form[0]] ?? form[0])) note(`shows ${names.at(-1)}`);
    await paint(page, index % 2 === 0 ? 'dark' : 'light');
    for (const text of await findMute(page)) note(text);
    for (const text of await findCramped(page)) if (!chip.test(text)) note(text);
    for (const text of await takeErrors(page)) note(text);
    const alert = page.getByRole('dialog').last();
    if (await alert.count()) {
      note(`an alert: ${await alert.textContent()}`);
      await alert.getByRole('button').last().click();
    }
    await page.evaluate((home) => testHook.replaceAll(home!), home as 'Home' | undefined);
  }
  expect(faults).toEqual([]);
}

/** From the app's own log, which also names what an error boundary has caught. */
const takeErrors = (page: Page): Promise<string[]> =>
  page.evaluate(() => {
    const key = 'quillon/error-logs/error_logs';
    const records: { url?: string; message: string }[] = JSON.parse(localStorage.getItem(key) ?? '[]');
    localStorage.removeItem(key);
    return records.map(({ url, message }) => `${url} ${message}`);
  });

for (let part = 0; part < PARTS; part++) {
  test(`every screen can be opened, seen and heard, part ${part + 1}`, async ({ localnet, openPage }) => {
    const page = await openFullPhone(localnet, openPage);
    const forms = (await listForms(page, false)).filter(([route]) => route !== 'AIChatTab');
    await lookAt(
      page,
      forms.filter((_, index) => (forms.length - index) % PARTS === part),
    );
  });
}

test('every tab of the card mode can be opened, seen and heard', async ({ localnet, openPage }) => {
  const page = await openFullPhone(localnet, openPage);
  await switchMode(page);
  await lookAt(
    page,
    (['Wallet-Stack', 'Transactions', 'AIChatTab', 'More'] as const).map((route) => [route, 'plain']),
  );
});

test('every screen of a hardware wallet can be opened, seen and heard', async ({ openPage }) => {
  const page = await openLedgerHome(openPage);
  await page.evaluate(() => testHook.openForm(['LedgerSignTransfer', 'plain']));
  await connectAgain(page);
  await lookAt(page, await listForms(page, true));
});

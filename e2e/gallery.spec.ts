/*
 * Tests the app's building blocks on a gallery page, away from wallets and networks: theme,
 * buttons, amount fields, languages, text layout, keyboard use and accessible names. The tests
 * open a section by its name and then act as a user would, with mouse, keyboard or a changed
 * system setting. Playwright's clock stands in for real waiting wherever a delay is involved. The
 * last test goes through the sections listed on the page, so a new section is covered without an
 * edit here.
 */
import type { Page } from '@playwright/test';
import { openSection } from './support/screen';
import { expect, test } from './support/test';

/**
 * Written as browsers report a computed color, since toHaveCSS compares with that.
 */
const light = 'rgb(255, 255, 255)';
const dark = 'rgb(0, 0, 0)';

test('the theme is remembered, and follows the system when asked to', async ({ openPage }) => {
  const page = await openPage('gallery');
  const body = page.locator('body');
  await page.getByRole('tab', { name: 'Dark' }).click();
  await expect(body).toHaveCSS('background-color', dark);
  await page.reload();
  await expect(page.getByRole('tab', { name: 'Dark', selected: true })).toBeVisible();
  await expect(body).toHaveCSS('background-color', dark);

  await page.getByRole('tab', { name: 'System' }).click();
  // Light is what Playwright emulates unless told otherwise, so "System" means light at first.
  await expect(body).toHaveCSS('background-color', light);
  await page.clock.pauseAt(Date.now() + 60_000);
  // Not awaited here, since it ends only with the change below. Awaiting it after the change makes
  // sure that the page has noticed before the clock moves.
  const noticed = page.evaluate(
    () => new Promise((done) => matchMedia('(prefers-color-scheme: dark)').addEventListener('change', done)),
  );
  await page.emulateMedia({ colorScheme: 'dark' });
  await noticed;
  // The theme follows 300 ms after the system: at 290 it is still light, and 10 later it is dark.
  await page.clock.runFor(290);
  await expect(body).toHaveCSS('background-color', light);
  await page.clock.runFor(10);
  await expect(body).toHaveCSS('background-color', dark);
});

test('a button runs its action once at a time, and is free again after a failure', async ({ openPage }) => {
  const page = await openPage('gallery');
  await openSection(page, 'Buttons');
  const run = page.getByRole('button', { name: 'Run', exact: true });
  // Two presses in quick succession give one run, because the button is busy by the second.
  await run.dblclick();
  await expect(page.getByText('Runs: 1')).toBeVisible();
  await expect(run).toHaveAttribute('aria-busy', 'true');
  await page.clock.runFor(1000);
  await expect(run).not.toHaveAttribute('aria-busy');

  const fail = page.getByRole('button', { name: 'Fail', exact: true });
  await fail.click();
  await expect(fail).toHaveAttribute('aria-busy', 'true');
  await page.clock.runFor(1000);
  await expect(page.getByText('Failures: 1')).toBeVisible();
  await fail.click();
  // The count includes the one run above and both presses of "Fail". The third run could start
  // only because the failure had freed the button.
  await expect(page.getByText('Runs: 3')).toBeVisible();
});

test('an amount is grouped while it is typed, and the cursor stays where the user works', async ({ openPage }) => {
  const page = await openPage('gallery');
  await openSection(page, 'Fields');
  const amount = page.getByRole('textbox', { name: 'Amount' });
  const cursor = () => amount.evaluate((input: HTMLInputElement) => input.selectionStart);

  await amount.pressSequentially('12345');
  await expect(amount).toHaveValue('12 345');
  // Puts the cursor behind "12", just before the space. The 9 typed there regroups the number to
  // "129 345", and the cursor stays behind the new digit, at 3.
  await page.keyboard.press('Home');
  await page.keyboard.press('ArrowRight');
  await page.keyboard.press('ArrowRight');
  await page.keyboard.type('9');
  await expect(amount).toHaveValue('129 345');
  expect(await cursor()).toBe(3);

  // A letter is refused, and refusing it must not move the cursor.
  await page.keyboard.type('x');
  await expect(amount).toHaveValue('129 345');
  expect(await cursor()).toBe(3);

  // Steps over the space to position 4. Backspace there has only the space before it, yet it
  // removes the digit 9. Taking just the space would change nothing, as the grouping would put it
  // straight back.
  await page.keyboard.press('ArrowRight');
  await page.keyboard.press('Backspace');
  await expect(amount).toHaveValue('12 345');
  expect(await cursor()).toBe(2);

  await amount.fill('12345');
  await expect(amount).toHaveValue('12 345');
});

test.describe('in a German browser', () => {
  test.use({ locale: 'de-DE' });
  test('the decimal separator is a comma, and a pasted point may mean either', async ({ openPage }) => {
    const page = await openPage('gallery');
    await openSection(page, 'Fields');
    const amount = page.getByRole('textbox', { name: 'Amount' });
    // Typed as a point, shown as a comma: a single point in typed input is taken for the decimal
    // separator.
    await amount.pressSequentially('1234.5');
    await expect(amount).toHaveValue('1 234,5');
    // "7.890" could be 7890 or 7.89, so the field refuses it and keeps its value.
    await amount.fill('7.890');
    await expect(amount).toHaveValue('1 234,5');
    // With a comma behind it the point can only group digits, so this is 7890.12. The unit at the
    // end is dropped.
    await amount.fill('7.890,12 REZA');
    await expect(amount).toHaveValue('7 890,12');
  });
});

test('another language is everywhere after a reboot', async ({ openPage }) => {
  const page = await openPage('gallery', { at: '2026-05-20T12:00:00' });
  await openSection(page, 'Texts');
  await expect(page.getByText('Today, 13 May')).toBeVisible();
  await page.getByRole('tab', { name: 'Русский' }).click();
  // The reboot leaves the section. Waiting for the old heading to go keeps the next step from
  // acting on the page before the reboot.
  await expect(page.getByRole('heading', { name: 'Texts', exact: true })).toHaveCount(0);
  await openSection(page, 'Texts');
  await expect(page.getByText('Сегодня, 13 мая')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Назад' })).toBeVisible();
});

test('small controls take presses beside them, and long lines lose neither their end nor a digit', async ({
  openPage,
}) => {
  const page = await openPage('gallery');
  await openSection(page, 'Fields');
  const max = (await page.getByRole('button', { name: 'Max' }).boundingBox())!;
  // Ten pixels above the button's visible edge, so the press counts only if the button reacts
  // beyond its drawn size.
  await page.mouse.click(max.x + max.width / 2, max.y - 10);
  await expect(page.getByRole('textbox', { name: 'Name' })).toHaveValue('Max');
  await page.getByRole('button', { name: 'Back' }).click();

  await openSection(page, 'Texts');
  for (const end of ['ggGG', '.123456789']) {
    const { x, width } = (await page.getByText(end, { exact: true }).boundingBox())!;
    // The page is 390 pixels wide with a margin of 16, and 1 is allowed for rounding: the end of
    // the line must lie at 375 or less.
    expect(x + width, end).toBeLessThanOrEqual(390 - 16 + 1);
  }
});

test('controls are reached and used by keyboard alone', async ({ openPage }) => {
  const page = await openPage('gallery');
  // Presses Tab until the control has the focus, and gives up after 60 checks. It looks before it
  // presses, so a control that already has the focus is found at once. As it moves only forwards,
  // the calls follow the order on the page.
  const tabTo = async (role: Parameters<Page['getByRole']>[0], name: string) => {
    const control = page.getByRole(role, { name, exact: true }).first();
    for (let steps = 0; steps < 60; steps++) {
      if (await control.evaluate((element) => element === document.activeElement)) return control;
      await page.keyboard.press('Tab');
    }
    throw new Error(`"${name}" can't be reached`);
  };
  const goBack = async () => {
    await tabTo('button', 'Back');
    await page.keyboard.press('Enter');
  };

  await tabTo('button', 'Rows');
  await page.keyboard.press('Enter');
  const small = await tabTo('switch', 'Hide small balances');
  await page.keyboard.press('Space');
  await expect(small).not.toBeChecked();
  await tabTo('button', 'Transaction #1');
  await page.keyboard.press('Space');
  // A button inside a pressable row has to be a stop of its own.
  await tabTo('button', 'Inside');
  await tabTo('button', 'More about Staking cycle');
  await page.keyboard.press('Enter');
  await expect(page.getByText('36 hours.')).toBeVisible();
  await tabTo('button', 'OK');
  await page.keyboard.press('Enter');
  await goBack();

  await tabTo('button', 'Fields');
  await page.keyboard.press('Enter');
  const name = await tabTo('textbox', 'Name');
  await page.keyboard.type('Anna');
  await tabTo('button', 'Delete');
  await page.keyboard.press('Enter');
  await expect(name).toHaveValue('');
  // After clearing, the focus goes back to the field, so typing can go on without searching for
  // it.
  await expect(name).toBeFocused();
  await goBack();

  await tabTo('button', 'Indicators');
  await page.keyboard.press('Enter');
  const box = await tabTo('checkbox', "Don't show this again");
  await page.keyboard.press('Space');
  await expect(box).toBeChecked();
  const consent = await tabTo('checkbox', 'I agree with the terms of use and the privacy policy');
  await tabTo('link', 'terms of use');
  await page.keyboard.press('Enter');
  await expect(page.getByText('Opened: terms')).toBeVisible();
  // The link sits within the checkbox's label. Opening it must not change the tick.
  await expect(consent).toBeChecked();
  const chip = await tabTo('tab', 'Extensions');
  await page.keyboard.press('Space');
  await expect(chip).toHaveAttribute('aria-selected', 'true');
});

test('everything focusable has a role and a name', async ({ openPage }) => {
  const page = await openPage('gallery');
  // The accessibility tree comes over the DevTools protocol, which Playwright offers for Chromium
  // only.
  const devTools = await page.context().newCDPSession(page);
  // Gives the focusable nodes that a screen reader could not announce properly: those without a
  // name or with a role that says nothing. The document itself is focusable too and is left out.
  const nameless = async () => {
    const { nodes } = await devTools.send('Accessibility.getFullAXTree');
    return nodes
      .filter((node) => node.properties?.some(({ name, value }) => name === 'focusable' && value.value))
      .filter((node) => node.role?.value !== 'RootWebArea')
      .map((node) => ({ role: node.role?.value as string, name: node.name?.value as string }))
      .filter(({ role, name }) => ['generic', 'none', 'presentation'].includes(role) || !name);
  };

  // Reading the button texts below doesn't wait for anything, so the page has to be there first.
  await expect(page.getByRole('heading', { name: 'Gallery' })).toBeVisible();
  const sections = await page.getByRole('button').allTextContents();
  // Without this, an empty list would skip the loop and the test would pass unseen.
  expect(sections.length).toBeGreaterThan(5);
  for (const name of sections) {
    await openSection(page, name);
    // A soft check goes on after a failure, so one run names each section that has a problem.
    expect.soft(await nameless(), name).toEqual([]);
    await page.getByRole('button', { name: 'Back' }).first().click();
    await expect(page.getByRole('heading', { name: 'Gallery' })).toBeVisible();
  }
});

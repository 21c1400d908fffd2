/*
 * Tests the app's feedback elements on the "Feedback" section of a gallery page: toasts, the
 * loader, confirmations, sheets and alerts. The tests press a sample button and read the outcome
 * from an "Answer: ..." line or from what is on the screen. Time is driven through Playwright's
 * clock, so delays pass by runFor instead of real waiting. Where an overlay is meant to catch a
 * tap, the tap goes to raw coordinates, since a locator's click would wait for the overlay to
 * leave.
 */
import { openSection, press } from './support/screen';
import { expect, test } from './support/test';

test('toasts stack upwards, leave the screen usable, and go by themselves', async ({ openPage }) => {
  const page = await openPage('gallery');
  await openSection(page, 'Feedback');
  const push = page.getByRole('button', { name: 'Push', exact: true });
  const boxOf = async (text: string) => (await page.getByText(text, { exact: true }).boundingBox())!;

  // The first toast now lies over the button.
  const { y, height } = (await push.boundingBox())!;
  // Cuts the window off 32 pixels below the button, so that a toast at the bottom edge has to
  // overlap it. The two checks after the click confirm that the toast's top edge lies within the
  // button's height.
  await page.setViewportSize({ width: 390, height: Math.round(y + height + 32) });
  await push.click();
  expect((await boxOf('One')).y).toBeGreaterThan(y);
  expect((await boxOf('One')).y).toBeLessThan(y + height);
  // Playwright clicks only if the button itself would receive the press, so this succeeds only if
  // the toast above lets presses through.
  await push.click();
  await push.click();
  await expect(page.getByText('Three', { exact: true })).toBeVisible();
  // A smaller y is higher up: the newest toast is on top, the oldest at the bottom.
  expect((await boxOf('Three')).y).toBeLessThan((await boxOf('Two')).y);
  expect((await boxOf('Two')).y).toBeLessThan((await boxOf('One')).y);

  await page.clock.runFor(7000);
  for (const text of ['One', 'Two', 'Three']) await expect(page.getByText(text, { exact: true })).toHaveCount(0);
});

test('the loader swallows taps, and after a while a tap closes it', async ({ openPage }) => {
  const page = await openPage('gallery');
  await openSection(page, 'Feedback');
  // Stops the clock, so the loader's age grows only by the runFor calls below.
  await page.clock.pauseAt(Date.now() + 60_000);
  const push = (await page.getByRole('button', { name: 'Push', exact: true }).boundingBox())!;
  const tapPush = () => page.mouse.click(push.x + 20, push.y + 20);
  const spinner = page.getByRole('progressbar', { name: 'Loading...' });

  await press(page, 'Load for a minute');
  await page.clock.runFor(2000);
  await tapPush();
  // The keyboard must not get round the loader either: without a barrier, Tab and Enter could set
  // off a button behind it.
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  await expect(spinner).toBeVisible();
  await page.clock.runFor(500);
  // The tap after 2000 ms did nothing, this one after 2500 ms closes the loader. The limit
  // therefore lies between the two.
  await tapPush();
  await page.clock.runFor(500);
  await expect(spinner).toHaveCount(0);
  // No toast means that none of the taps or keys reached "Push". The press below shows that the
  // button does work once the loader is gone.
  await expect(page.getByText('One', { exact: true })).toHaveCount(0);
  await press(page, 'Push');
  await page.clock.runFor(500);
  await expect(page.getByText('One', { exact: true })).toBeVisible();
});

test('only its buttons answer a confirmation', async ({ openPage }) => {
  const page = await openPage('gallery');
  await openSection(page, 'Feedback');
  const dialog = page.getByRole('dialog', { name: 'Mark address as spam' });

  await press(page, 'Confirm');
  await expect(dialog.getByText('Are you sure want to proceed?')).toBeVisible();
  // Enter right after the opening must not answer, so neither button may be triggered by default.
  await page.keyboard.press('Enter');
  await page.keyboard.press('Escape');
  // Pressed twice on purpose: in Chromium a native dialog can close on a second Escape even if the
  // page cancelled the first.
  await page.keyboard.press('Escape');
  await page.mouse.click(20, 20);
  await expect(dialog).toBeVisible();
  await expect(page.getByText('Answer: none yet')).toBeVisible();
  await dialog.getByRole('button', { name: 'Yes' }).click();
  await expect(page.getByText('Answer: yes')).toBeVisible();
  await expect(dialog).toHaveCount(0);

  // By keyboard: the focus can't leave the dialog, and is back where it was afterwards.
  const confirm = page.getByRole('button', { name: 'Confirm', exact: true });
  await confirm.press('Enter');
  // Seven steps are more than the dialog has answers, so a way out behind its last button would
  // show.
  for (let steps = 0; steps < 7; steps++) {
    await page.keyboard.press('Tab');
    await expect(confirm).not.toBeFocused();
  }
  await dialog.getByRole('button', { name: 'No' }).press('Enter');
  await expect(page.getByText('Answer: no', { exact: true })).toBeVisible();
  await expect(confirm).toBeFocused();
});

test('a lock covers the dialogs that were open, and gives them back', async ({ openPage }) => {
  const page = await openPage('gallery');
  await openSection(page, 'Feedback');
  const draft = page.getByRole('dialog', { name: 'Keep the draft?' });

  await press(page, 'Locked');
  await expect(page.getByRole('dialog', { name: 'Locked' })).toBeVisible();
  await press(page, 'OK');
  // "OK" closes only the alert, not the lock. The draft question is still open but stays hidden
  // until the clock has moved on.
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(draft).toHaveCount(0);
  await page.clock.runFor(5000);
  await draft.getByRole('button', { name: 'Delete' }).click();
  // The question was only covered: its answer still reaches the code that asked.
  await expect(page.getByText('Answer: delete')).toBeVisible();
});

test('a sheet gives the chosen option, and dismissing it chooses "Cancel"', async ({ openPage }) => {
  const page = await openPage('gallery');
  await openSection(page, 'Feedback');
  await press(page, 'Sheet');
  await press(page, 'Import a wallet');
  await expect(page.getByText('Answer: Import a wallet')).toBeVisible();
  await press(page, 'Sheet');
  // A tap beside the sheet, on the page behind it.
  await page.mouse.click(100, 100);
  await expect(page.getByText('Answer: Cancel')).toBeVisible();
});

test('a styled alert stays until its action is done, and a tap outside closes it', async ({ openPage }) => {
  const page = await openPage('gallery');
  await openSection(page, 'Feedback');
  await press(page, 'With an action');
  await press(page, 'Work');
  // Long enough for the work to end, upon which the alert closes by itself.
  await page.clock.runFor(1500);
  await expect(page.getByText('Answer: worked')).toBeVisible();
  await expect(page.getByRole('dialog')).toHaveCount(0);

  await press(page, 'Open a web app');
  await expect(page.getByRole('dialog', { name: 'Sample web app' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Work' })).toHaveCount(0);
  await page.mouse.click(20, 20);
  await expect(page.getByRole('dialog')).toHaveCount(0);
  // Closing the second alert gives no answer, so the one from before still stands.
  await expect(page.getByText('Answer: worked')).toBeVisible();

  // What an alert left running doesn't close the next one.
  await press(page, 'With an action');
  await press(page, 'Work');
  await page.mouse.click(20, 20);
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await press(page, 'Open a web app');
  // The work begun in the dismissed alert ends within this time, while the second alert is open.
  // If its end closed whatever alert is on top, the wrong one would go.
  await page.clock.runFor(1500);
  await expect(page.getByRole('dialog', { name: 'Sample web app' })).toBeVisible();
});

/*
 * Drives the 'Addresses' section of the gallery page by touch, mouse and keyboard, and checks what
 * an address offers: its menu, its copying and the choice among wallet rows. The first test goes
 * through the four menu entries in turn and takes the clipboard and the messages on the page as
 * proof. The others cover a clipboard that refuses, use by keyboard, and selection. Each opens a
 * page of its own, so none depends on what another left.
 */
import { openSection } from './support/screen';
import { expect, test } from './support/test';

test.use({ permissions: ['clipboard-read', 'clipboard-write'] });

const address = 'EQBaWlpaWlpaWlpaWlpaWlpaWlpaWlpaWlpaWlpaWlpaWlvq';

test('an address is copied, shared, marked as spam and opened as a contact', async ({ openPage }) => {
  const page = await openPage('gallery');
  await openSection(page, 'Addresses');
  const view = page.getByRole('button', { name: address });
  const menu = page.getByRole('menu', { name: 'Wallet address' });
  const choose = async (name: string) => {
    await view.click({ button: 'right' });
    await menu.getByRole('menuitem', { name, exact: true }).click();
  };
  const clipboard = () => page.evaluate(() => navigator.clipboard.readText());

  const { x, y } = (await view.boundingBox())!;
  const finger = await page.context().newCDPSession(page);
  // The touch goes through the DevTools protocol, which lets the finger stay down while the clock
  // runs 600 ms. The menu has to come up during the hold, before `touchEnd` is sent.
  await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: x + 150, y: y + 10 }] });
  await page.clock.runFor(600);
  await expect(menu.getByRole('menuitem')).toHaveText(['Copy', 'Share', 'Mark address as spam', 'Contact']);
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await page.clock.runFor(600);
  // Lifting the finger must not count as a tap that closes the menu again.
  await expect(menu).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(menu).toHaveCount(0);

  await choose('Copy');
  await expect(page.getByText('Wallet address copied')).toBeVisible();
  expect(await clipboard()).toBe(address);

  await choose('Share');
  const sheet = page.getByRole('dialog', { name: 'My Quillon Address' });
  await expect(sheet.getByText(`https://quillon.test/transfer/${address}`)).toBeVisible();
  await sheet.getByRole('button', { name: 'Cancel' }).click();

  await choose('Mark address as spam');
  await page.getByRole('button', { name: 'No', exact: true }).click();
  // An answer of 'No' closes the question and marks nothing, so the same entry can be chosen again
  // below.
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(page.getByText(`Spam: ${address}`)).toHaveCount(0);
  await choose('Mark address as spam');
  await page.getByRole('button', { name: 'Yes', exact: true }).click();
  await expect(page.getByText(`Spam: ${address}`)).toBeVisible();

  await choose('Contact');
  await expect(page.getByText(`Contact: ${address}`)).toBeVisible();

  // A tap copies the form that is shown.
  await page.getByRole('button', { name: 'UQBaWl...' }).click();
  await expect(page.getByText('Pool address copied')).toBeVisible();
  // The button shows a shortened form, but the whole address is copied: 8 fixed characters and 40
  // more make 48.
  expect(await clipboard()).toMatch(/^UQBaWlpa.{40}$/);
});

test('an address that the clipboard refused is not called copied', async ({ openPage }) => {
  const page = await openPage('gallery');
  await openSection(page, 'Addresses');
  await page.evaluate(() => {
    const refuse = () => {
      throw new Error('Refused');
    };
    // Both ways of writing to the clipboard have to fail, or a fallback from one to the other
    // would still copy.
    navigator.clipboard.writeText = refuse;
    document.execCommand = refuse;
  });
  await page.getByRole('button', { name: 'UQBaWl...' }).click();
  await expect(page.getByText('Something went wrong')).toBeVisible();
  await expect(page.getByText('Pool address copied')).toHaveCount(0);
});

test('the menu is opened and used by keyboard alone', async ({ openPage }) => {
  const page = await openPage('gallery');
  await openSection(page, 'Addresses');
  const view = page.getByRole('button', { name: address });
  await view.press('Enter');
  await expect(page.getByRole('menu')).toBeVisible();
  const contact = page.getByRole('menuitem', { name: 'Contact' });
  // Tab is pressed at most nine times, so a menu that never gives 'Contact' the focus fails at the
  // checks below instead of looping forever.
  for (let steps = 0; steps < 9; steps++) {
    if (await contact.evaluate((element) => element === document.activeElement)) break;
    await page.keyboard.press('Tab');
  }
  await page.keyboard.press('Enter');
  await expect(page.getByText(`Contact: ${address}`)).toBeVisible();
  await expect(view).toBeFocused();
});

test('a wallet row reports the choice', async ({ openPage }) => {
  const page = await openPage('gallery');
  await openSection(page, 'Addresses');
  const second = page.getByRole('radio', { name: 'Wallet 2' });
  // The first row has to be checked beforehand, or the check after the click would prove nothing.
  await expect(page.getByRole('radio', { name: 'Wallet 1' })).toBeChecked();
  await second.click();
  await expect(second).toBeChecked();
});

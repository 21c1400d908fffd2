/*
 * Works through a gallery list with pointer and keyboard: swiping a row uncovers an action without
 * pressing the row, a mostly vertical drag scrolls, and a long enough pull refreshes. Positions in
 * the first test come from the box of Item 2, measured once; when that row is hidden, Item 3 takes
 * its place, so x and y stay valid. The page's clock is run on after a gesture to let the movement
 * settle.
 */
import { drag } from './support/drag';
import { openSection } from './support/screen';
import { expect, test } from './support/test';

test('a swipe shows what can be done with a row; a touch on it still scrolls the list', async ({ openPage }) => {
  const page = await openPage('gallery');
  await openSection(page, 'Lists');
  const second = page.getByRole('button', { name: 'Item 2', exact: true });
  const { x, y } = (await second.boundingBox())!;
  await drag(page, [x + 250, y + 40], [x + 120, y + 44]);
  await page.clock.runFor(400);
  await page.getByRole('button', { name: 'Hide Item 2' }).click();
  await expect(second).toHaveCount(0);
  await expect(page.getByText('Nothing pressed')).toBeVisible();

  await page.mouse.move(x + 250, y + 40);
  await page.mouse.down();
  // The button stays down here, so the row is caught in the middle of the swipe.
  await page.mouse.move(x + 150, y + 40, { steps: 5 });
  // It is no longer a press.
  const third = page.getByRole('button', { name: 'Item 3', exact: true });
  await expect(third).toHaveCSS('opacity', '1');
  await page.mouse.up();
  await page.clock.runFor(400);
  await page.getByRole('button', { name: 'Close' }).click();
  await expect(page.getByText('Nothing pressed')).toBeVisible();
  await page.clock.runFor(400);
  expect((await third.boundingBox())!.x).toBe(x);

  // By keyboard the action comes after its row, and shows itself while it has the focus.
  await third.focus();
  await page.keyboard.press('Tab');
  await expect(page.getByRole('button', { name: 'Hide Item 3' })).toBeFocused();
  await page.clock.runFor(400);
  expect((await third.boundingBox())!.x).toBeLessThan(x - 80);
  await page.keyboard.press('Tab');
  await page.clock.runFor(400);
  expect((await third.boundingBox())!.x).toBe(x);

  // It moves 200 pixels up against 10 sideways, so it counts as scrolling although it starts on a
  // row.
  await drag(page, [x + 100, y + 240], [x + 110, y + 40]);
  await page.clock.runFor(400);
  const list = page.getByTestId('list');
  expect(await list.evaluate((element) => element.scrollTop)).toBeGreaterThan(100);
});

test('pulled down, a list refreshes until it is done', async ({ openPage }) => {
  const page = await openPage('gallery');
  await openSection(page, 'Lists');
  const mark = page.getByRole('progressbar');
  await expect(mark).toBeHidden();
  // A pull of 50 pixels falls short; the one of 250 below sets the refresh off.
  await drag(page, [200, 250], [200, 300]);
  await page.clock.runFor(400);
  await expect(mark).toBeHidden();
  await drag(page, [200, 250], [200, 500]);
  await page.clock.runFor(300);
  await expect(mark).toBeVisible();
  await page.clock.runFor(1400);
  await expect(mark).toBeHidden();
});

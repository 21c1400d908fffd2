import type { Page } from '@playwright/test';
import { expect, test } from './test';

type Point = [x: number, y: number];

/** A finger that goes from one point to another. Chromium then scrolls by itself, as a phone does. */
async function drag(page: Page, [fromX, fromY]: Point, [toX, toY]: Point, holds = false) {
  const devTools = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    devTools.send('Input.dispatchTouchEvent', { type, touchPoints });
  await touch('touchStart', { x: fromX, y: fromY });
  for (let step = 1; step <= 10; step++) {
    await touch('touchMove', { x: fromX + ((toX - fromX) * step) / 10, y: fromY + ((toY - fromY) * step) / 10 });
  }
  if (!holds) await touch('touchEnd');
}

test('a swipe shows what can be done with a row; a touch on it still scrolls the list', async ({ openPage }) => {
  const page = await openPage('gallery');
  await page.getByRole('button', { name: 'Lists', exact: true }).click();
  const second = page.getByRole('button', { name: 'Item 2', exact: true });
  const { x, y } = (await second.boundingBox())!;
  await drag(page, [x + 250, y + 40], [x + 120, y + 44]);
  await page.clock.runFor(400);
  await page.getByRole('button', { name: 'Hide Item 2' }).click();
  await expect(second).toHaveCount(0);
  await expect(page.getByText('Nothing pressed')).toBeVisible();

  await page.mouse.move(x + 250, y + 40);
  await page.mouse.down();
  await page.mouse.move(x + 150, y + 40, { steps: 5 });
  await page.mouse.up();
  await page.clock.runFor(400);
  await page.getByRole('button', { name: 'Close' }).click();
  await expect(page.getByText('Nothing pressed')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Hide Item 3' })).toBeHidden();

  await drag(page, [x + 100, y + 240], [x + 110, y + 40]);
  await page.clock.runFor(400);
  const list = page.getByTestId('list');
  expect(await list.evaluate((element) => element.scrollTop)).toBeGreaterThan(100);
});

test('pulled down, a list refreshes until it is done', async ({ openPage }) => {
  const page = await openPage('gallery');
  await page.getByRole('button', { name: 'Lists', exact: true }).click();
  const mark = page.getByRole('progressbar');
  await expect(mark).toBeHidden();
  await drag(page, [200, 250], [200, 300]);
  await page.clock.runFor(400);
  await expect(mark).toBeHidden();
  await drag(page, [200, 250], [200, 500]);
  await page.clock.runFor(300);
  await expect(mark).toBeVisible();
  await page.clock.runFor(1400);
  await expect(mark).toBeHidden();
});

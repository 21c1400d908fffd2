import { expect, type Page } from '@playwright/test';
import { button } from './screen';

type Point = [x: number, y: number];

/** A finger that goes from one point to another. Chromium then scrolls by itself, as a phone does. */
export async function drag(page: Page, [fromX, fromY]: Point, [toX, toY]: Point, holds = false) {
  const devTools = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    devTools.send('Input.dispatchTouchEvent', { type, touchPoints });
  await touch('touchStart', { x: fromX, y: fromY });
  for (let step = 1; step <= 10; step++) {
    await touch('touchMove', { x: fromX + ((toX - fromX) * step) / 10, y: fromY + ((toY - fromY) * step) / 10 });
  }
  if (!holds) await touch('touchEnd');
}

/** Swipes a row aside, and presses what comes out. */
export async function swipe(page: Page, row: RegExp, action: string) {
  await button(page, row).scrollIntoViewIfNeeded();
  await expect(async () => {
    const { x, y, width } = (await button(page, row).boundingBox())!;
    await drag(page, [x + width - 20, y + 20], [x + width - 140, y + 20]);
    await button(page, action).click({ trial: true, timeout: 1000 });
  }).toPass();
  // Apart from the tries: a press that works late must not be repeated on a row that is gone.
  await button(page, action).click();
}

/** Pulls the screen down from its top. What that reads again may still be on its way. */
export async function pull(page: Page): Promise<void> {
  await drag(page, [200, 400], [200, 650]);
  await page.clock.runFor(300);
}

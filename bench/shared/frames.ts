import type { Page } from '@playwright/test';
import { drag } from '../../e2e/support/drag';

declare global {
  var frameTimes: number[];
}

const FRAME = 1000 / 60;

/** Notes when frames come, from the next load of the page on. */
export const noteFrames = (page: Page) =>
  page.addInitScript(() => {
    globalThis.frameTimes = [];
    const note = (time: number) => {
      globalThis.frameTimes.push(time);
      requestAnimationFrame(note);
    };
    requestAnimationFrame(note);
  });

/** Frames that didn't come in time while `move` lasted, and how many there were to come. */
export async function countFrames(page: Page, move: () => Promise<unknown>): Promise<{ missed: number; all: number }> {
  await page.waitForTimeout(300);
  await page.evaluate(() => {
    globalThis.frameTimes = [];
  });
  await move();
  const times = await page.evaluate(() => globalThis.frameTimes);
  const all = Math.round((times.at(-1)! - times[0]!) / FRAME);
  return { missed: all - (times.length - 1), all };
}

/** A finger that flicks what is in the middle of the screen up, and down again. */
export async function scroll(page: Page): Promise<void> {
  for (const [from, to] of [
    [600, 300],
    [300, 600],
  ] as const) {
    await drag(page, [200, from], [200, to]);
    await page.waitForTimeout(400);
  }
}

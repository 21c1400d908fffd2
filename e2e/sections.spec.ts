/*
 * Measures the foldable card sections of the gallery page in pixels: folded into a stack, unfolded
 * into rows, and in motion between the two. Each test opens the gallery, goes to the sections and
 * moves the page's clock by hand, so that a box is read after a known stretch of animation.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, test } from './support/test';

const openSections = async (page: Page) => {
  await page.getByRole('button', { name: 'Sections', exact: true }).click();
  // Lets a second of page time pass, so that the screen has settled before anything is measured.
  await page.clock.runFor(1000);
};

const box = async (element: Locator) => {
  // An element that isn't rendered has no box, and the destructuring then throws, so the row has
  // to exist before it is measured.
  const { x, y, width, height } = (await element.boundingBox())!;
  return { left: x, right: x + width, top: y, bottom: y + height };
};

const row = (page: Page, number: number) => page.getByTestId(`Row ${number}`);

/** The card around a row, which can be seen while the row in it can't. */
const card = (page: Page, number: number) => row(page, number).locator('xpath=../..');

test('folded, the second and third card look out by 10 and 8; unfolded, rows stand 16 apart', async ({ openPage }) => {
  const page = await openPage('gallery');
  await openSections(page);
  const title = page.getByRole('button', { name: 'Many', exact: true }).first();
  const face = await box(page.getByTestId('Face'));
  const second = await box(card(page, 2));
  const third = await box(card(page, 3));
  expect([second.bottom - face.bottom, third.bottom - second.bottom]).toEqual([10, 8]);
  // Each card further back is set in by 10 more on the left: 10 for the second, 20 for the third.
  expect([second.left - face.left, third.left - face.left]).toEqual([10, 20]);
  await expect(page.getByText('Row 1', { exact: true })).toBeHidden();

  await title.click();
  await page.clock.runFor(400);
  await expect(page.getByTestId('Face')).toBeHidden();
  let above = await box(row(page, 1));
  expect(above).toEqual(face);
  for (let number = 2; number <= 10; number++) {
    const next = await box(row(page, number));
    // The 102 is the gap of 16 and a row's height of 86. Below a row that ends at 186, the next
    // goes from 202 to 288.
    expect(next, `Row ${number}`).toEqual({ ...face, top: above.bottom + 16, bottom: above.bottom + 102 });
    above = next;
  }
  await expect(row(page, 11)).toHaveCount(0);
});

test('a tall first row pushes the others down, and a section that is always open unfolds as it comes', async ({
  openPage,
}) => {
  const page = await openPage('gallery');
  await openSections(page);
  await page.getByRole('switch', { name: 'Tall rows' }).click();
  await page.clock.runFor(400);
  const [first, second, third, fourth] = await Promise.all([1, 2, 3, 4].map((number) => box(row(page, number))));
  // The third row stays at 86 among rows of 126, which shows that the gaps of 16 follow each row's
  // own height.
  expect([first, second, third, fourth].map((one) => one!.bottom - one!.top)).toEqual([126, 126, 86, 126]);
  expect([second!.top - first!.bottom, third!.top - second!.bottom, fourth!.top - third!.bottom]).toEqual([16, 16, 16]);
  await expect(row(page, 5)).toHaveCount(0);

  await page.getByRole('button', { name: 'Tall', exact: true }).first().click();
  await page.clock.runFor(400);
  await expect(page.getByTestId('Face')).toBeVisible();
  await expect(row(page, 1)).toBeHidden();
});

test('a second tap half-way turns a section back from where it stands', async ({ openPage }) => {
  const page = await openPage('gallery');
  await openSections(page);
  const title = page.getByRole('button', { name: 'Many', exact: true }).first();
  const top = async () => (await box(card(page, 3))).top;
  // From here time moves only through runFor, so each measured frame is exactly 16 ms: 5 frames
  // out make 80 ms, and 25 back make 400 ms.
  await page.clock.pauseAt(Date.now() + 60_000);
  const folded = await top();
  const tops: number[] = [];
  const run = async (frames: number) => {
    for (let frame = 0; frame < frames; frame++) {
      await page.clock.runFor(16);
      tops.push(await top());
    }
  };

  await title.click();
  await run(5);
  const turn = tops.at(-1)!;
  expect(turn).toBeGreaterThan(folded + 20);
  await title.click();
  await run(25);
  // It never goes on, nor starts anew from either end.
  expect(Math.max(...tops)).toBeLessThan(turn + 30);
  // From the highest value on, the positions must equal their own descending sort, as 130, 120,
  // 120, 100 would. Standing still is allowed, a step back up is not.
  const way = tops.slice(tops.indexOf(Math.max(...tops)));
  expect(way).toEqual([...way].sort((a, b) => b - a));
  expect(way.at(-1)).toBe(folded);
});

import type { Locator, Page } from '@playwright/test';
import { expect, test } from './test';

const openSections = async (page: Page) => {
  await page.getByRole('button', { name: 'Sections', exact: true }).click();
  await page.clock.runFor(1000);
};

const box = async (element: Locator) => {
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
  expect([second.left - face.left, third.left - face.left]).toEqual([10, 20]);
  await expect(page.getByText('Row 1', { exact: true })).toBeHidden();

  await title.click();
  await page.clock.runFor(400);
  await expect(page.getByTestId('Face')).toBeHidden();
  let above = await box(row(page, 1));
  expect(above).toEqual(face);
  for (let number = 2; number <= 10; number++) {
    const next = await box(row(page, number));
    expect(next, `Row ${number}`).toEqual({ ...face, top: above.bottom + 16, bottom: above.bottom + 102 });
    above = next;
  }
  await expect(row(page, 11)).toHaveCount(0);
});

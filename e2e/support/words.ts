import { expect, type Page } from '@playwright/test';

/** The words on the card, once all are there. */
export async function readWords(page: Page): Promise<string[]> {
  await expect(page.getByRole('listitem')).toHaveCount(24);
  const rows = await page.getByRole('listitem').allInnerTexts();
  const words = rows.map((row) => row.split('\n')[1]!);
  expect(rows).toEqual(words.map((word, index) => `${index + 1}\n${word}`));
  return words;
}

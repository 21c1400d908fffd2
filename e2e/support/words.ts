import { expect, type Page } from '@playwright/test';
import { press } from './screen';

/** As a first user does it, from "Welcome". */
export async function getNewWallet(page: Page): Promise<void> {
  await press(page, 'Get a new wallet');
  const terms = page.getByRole('checkbox');
  if (!(await terms.isChecked())) await terms.click();
  await press(page, 'Continue');
}

/** Before other words than those that the user may have on paper. */
export async function hearOfNewWords(page: Page): Promise<void> {
  const alert = page.getByRole('dialog');
  await expect(alert).toContainText("These words are new. Words that you wrote down before don't open this wallet.");
  await expect(page.getByRole('listitem')).toHaveCount(0);
  await press(page, 'OK');
  await expect(alert).toHaveCount(0);
}

/** The words on the card, once all are there. */
export async function readWords(page: Page): Promise<string[]> {
  await expect(page.getByRole('listitem')).toHaveCount(24);
  const rows = await page.getByRole('listitem').allInnerTexts();
  const words = rows.map((row) => row.split('\n')[1]!);
  expect(rows).toEqual(words.map((word, index) => `${index + 1}\n${word}`));
  return words;
}

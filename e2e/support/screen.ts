import { expect, type Page } from '@playwright/test';

export const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });

export const press = (page: Page, name: string): Promise<void> => button(page, name).click();

/** Names of the screens that lie on each other in the page "app", the lowest first. */
export const stack = (page: Page): Promise<string[]> => page.evaluate(() => testHook.stack());

/** On the page "gallery". */
export async function openSection(page: Page, name: string): Promise<void> {
  await press(page, name);
  await expect(page.getByRole('heading', { name, exact: true })).toBeVisible();
}

import type { Page } from '@playwright/test';
import { drag } from './drag';
import { press } from './screen';

export const showTab = (page: Page, name: string) => page.getByRole('tablist').getByText(name).click();

export const chip = (page: Page, name: string) => page.getByRole('tab', { name, exact: true });

/** The pane in sight. */
export const pane = (page: Page) => page.locator('[role=tabpanel]:not([inert])');

/** Not the button behind it, which has the row's name in its own. */
export const rowOf = (page: Page, name: string) =>
  pane(page)
    .getByRole('button', { name: new RegExp(`^${name}`) })
    .first();

export const searchBox = (page: Page) => page.getByRole('searchbox');

/** Swipes a row aside, presses what shows behind it, and confirms. `action` and `label` are in the app's language. */
export async function revoke(page: Page, name: string, action = 'Revoke', label = `${action} ${name}`): Promise<void> {
  // Waits until the pane has slid in.
  await rowOf(page, name).click({ trial: true });
  const { y, height } = (await rowOf(page, name).boundingBox())!;
  await drag(page, [300, y + height / 2], [140, y + height / 2]);
  await press(page, label);
  await page.getByRole('dialog').getByRole('button', { name: action }).click();
}

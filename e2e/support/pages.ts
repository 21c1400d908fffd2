import type { Frame, Page } from '@playwright/test';

/** The web page that the screen in front shows. */
export const site = (page: Page) => page.locator('iframe:visible').last().contentFrame();

/** The same, to run code in. */
export const siteFrame = (page: Page): Frame => page.mainFrame().childFrames().at(-1)!;

export const pressOnSite = (page: Page, name: string) => site(page).getByRole('button', { name, exact: true }).click();

export const followLink = (page: Page, name: string) => site(page).getByRole('link', { name, exact: true }).click();

/** What the test page shows in one of its sections: "Found", "quillon-bridge", "TON Connect" and so on. */
export const answerIn = (page: Page, section: string) =>
  site(page).getByRole('region', { name: section, exact: true }).locator('output');

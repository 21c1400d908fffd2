import { expect, type Page } from '@playwright/test';

export const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });

export const press = (page: Page, name: string): Promise<void> => button(page, name).click();

/** A loader of any kind. Two may stand there for a moment, as the one that covers a screen and the next screen's own. */
export const loader = (page: Page) => page.getByRole('progressbar', { name: /^Loading/ }).first();

/** The page "app" is loaded before it starts: it waits for its texts and the device key. */
export const appStarted = (page: Page) => page.waitForFunction(() => 'testHook' in window);

/** Names of the screens that lie on each other in the page "app", the lowest first. */
export const stack = (page: Page): Promise<string[]> =>
  appStarted(page).then(() => page.evaluate(() => testHook.stack()));

/** On the page "gallery". */
export async function openSection(page: Page, name: string): Promise<void> {
  await press(page, name);
  await expect(page.getByRole('heading', { name, exact: true })).toBeVisible();
}

/** Lets the phone's time run ahead until something holds. */
export const eventually = (page: Page, check: () => Promise<unknown> | unknown, step = 1000) =>
  expect(async () => {
    await page.clock.fastForward(step);
    await check();
  }).toPass({ intervals: [200] });

/** What nothing in the page catches, from now on. */
export function uncaughtErrors(page: Page): Error[] {
  const errors: Error[] = [];
  page.on('pageerror', (error) => isRemovedTwice(error) || errors.push(error));
  return errors;
}

/** In a browser the animation library may end one animation twice, and removes what has gone. Phones don't run that code. */
const isRemovedTwice = ({ name, stack = '' }: Error) =>
  name === 'NotFoundError' && /removeChild.*\n\s+at \w+\.onanimationend/.test(stack);

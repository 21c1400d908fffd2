import type { Frame, Page } from '@playwright/test';
import type { DAppWebViewParams } from '@/navigation/params/webview';
import { appOrigin } from '../../localnet/hosts';

/** The web page that the screen in front shows. */
export const site = (page: Page) => page.locator('iframe:visible').last().contentFrame();

/** The same, to run code in. */
export const siteFrame = (page: Page): Frame =>
  page
    .mainFrame()
    .childFrames()
    .findLast((frame) => !isPreloader(frame))!;

/** The card service's root page, which the app keeps loaded out of sight. No page that it shows lacks a query. */
const preloaders = [`${appOrigin('card')}/`, `${appOrigin('cardStage')}/`];
/** It may still be on its way there. */
const isPreloader = (frame: Frame) => ['', 'about:blank', ...preloaders].includes(frame.url());

export const pressOnSite = (page: Page, name: string) => site(page).getByRole('button', { name, exact: true }).click();

export const followLink = (page: Page, name: string) => site(page).getByRole('link', { name, exact: true }).click();

/** What the test page shows in one of its sections: "Found", "quillon-bridge", "TON Connect" and so on. */
export const answerIn = (page: Page, section: string) =>
  site(page).getByRole('region', { name: section, exact: true }).locator('output');

/** The browser screen over whatever is open, with a header and the whole menu. By default it shows the test page. */
export async function openBrowserScreen(page: Page, params: Partial<DAppWebViewParams> = {}): Promise<void> {
  const header = { title: { type: 'params', params: { domain: 'test.page' } } } as const;
  const controls = { back: true, forward: true, refresh: true, share: true };
  const all: DAppWebViewParams = { url: appOrigin('page'), header, controls, ...params };
  await page.waitForFunction(() => globalThis.testHook?.stack().length);
  await page.evaluate((all) => testHook.open('DAppWebView', all as DAppWebViewParams), all as object);
}

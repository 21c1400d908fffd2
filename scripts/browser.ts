import { type Browser, type BrowserContextOptions, chromium, type Page } from '@playwright/test';
import { needChromium } from './chromium';

/** A browser for scripts. That of the browser tests stands in `playwright.config.ts`. */
export const openBrowser = (...args: string[]) =>
  chromium.launch({ executablePath: needChromium(), args: ['--no-sandbox', '--disable-dev-shm-usage', ...args] });

export async function newPage(browser: Browser, options: BrowserContextOptions): Promise<Page> {
  const page = await browser.newPage(options);
  // The script runner names functions through a helper that pages don't have.
  await page.addInitScript('globalThis.__name = (named) => named');
  return page;
}

/** The size of what it shows. */
export const phone = { width: 390, height: 844 };

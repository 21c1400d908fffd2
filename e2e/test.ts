import { test as base, type Page } from '@playwright/test';

export const expect = base.expect;

interface OpenOptions {
  /** The page's clock starts here, else now. It runs on by itself; `page.clock` moves it. */
  at?: Date | string;
}

interface Fixtures {
  /** Opens the app as it would be published, at a path such as "/" or "/transfer/…". */
  openApp(path?: string, options?: OpenOptions): Promise<Page>;
  /** Opens `e2e/pages/<name>.tsx`. */
  openPage(name: string, options?: OpenOptions): Promise<Page>;
  open(url: string, options?: OpenOptions): Promise<Page>;
}

export const test = base.extend<Fixtures>({
  open: async ({ page }, use, info) => {
    // An error that nothing caught fails the test, whatever the test looks at.
    const errors: Error[] = [];
    page.on('pageerror', (error) => errors.push(error));

    await use(async (url, { at = new Date() } = {}) => {
      await page.clock.install({ time: at });
      // The first load waits for the bundler, which is not the test's time.
      const limit = info.timeout;
      const start = Date.now();
      info.setTimeout(0);
      await page.goto(url, { timeout: 0 });
      info.setTimeout(limit + Date.now() - start);
      return page;
    });
    if (errors[0]) throw errors[0];
  },
  openApp: ({ open }, use) => use((path = '/', options) => open(`${process.env.APP_URL}${path}`, options)),
  openPage: ({ open }, use) => use((name, options) => open(`${process.env.PAGES_URL}/${name}`, options)),
});

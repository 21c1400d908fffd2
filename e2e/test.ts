import { test as base, type Page } from '@playwright/test';

interface OpenOptions {
  /** The page's clock starts here, else now. It runs on by itself; `page.clock` moves it. */
  at?: Date | string;
}

interface Fixtures {
  /** Opens `e2e/pages/<name>.tsx`. */
  openPage(name: string, options?: OpenOptions): Promise<Page>;
}

export const expect = base.expect;

export const test = base.extend<Fixtures>({
  openPage: async ({ page }, use, info) => {
    // An error that nothing caught fails the test, whatever the test looks at.
    const errors: Error[] = [];
    page.on('pageerror', (error) => errors.push(error));

    await use(async (name, { at = new Date() } = {}) => {
      await page.clock.install({ time: at });
      const limit = info.timeout;
      const start = Date.now();
      info.setTimeout(0);
      await page.goto(`${process.env.PAGES_URL}/${name}`, { timeout: 0 });
      info.setTimeout(limit + Date.now() - start);
      return page;
    });
    if (errors[0]) throw errors[0];
  },
});

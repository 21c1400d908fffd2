import { test as base, type Page, type TestInfo } from '@playwright/test';
import { appStarted, uncaughtErrors } from './screen';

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
  /** The same on a second phone. */
  openOther(name: string, options?: OpenOptions): Promise<Page>;
  open(url: string, options?: OpenOptions): Promise<Page>;
}

type Open = Fixtures['open'];

async function useOpen(page: Page, use: (open: Open) => Promise<void>, info: TestInfo): Promise<void> {
  // An error that nothing caught fails the test, whatever the test looks at.
  const errors = uncaughtErrors(page);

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
}

const pagesWith =
  (open: Open): Fixtures['openPage'] =>
  async (name, options) => {
    const page = await open(`${process.env.PAGES_URL}/${name}`, options);
    if (name === 'app') await appStarted(page);
    return page;
  };

export const test = base.extend<Fixtures>({
  open: ({ page }, use, info) => useOpen(page, use, info),
  openApp: ({ open }, use) => use((path = '/', options) => open(`${process.env.APP_URL}${path}`, options)),
  openPage: ({ open }, use) => use(pagesWith(open)),
  openOther: async ({ browser }, use, info) => {
    const phone = await browser.newContext();
    await useOpen(await phone.newPage(), (open) => use(pagesWith(open)), info);
    await phone.close();
  },
});

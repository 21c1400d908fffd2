import { chromium, type Page } from '@playwright/test';
import { hostRules, startLocalnet } from '../../localnet/start';
import { needChromium } from '../../scripts/chromium';
import { servePages } from '../../scripts/servePages';

/** Test pages in a browser, over a local network whose blocks come when they are asked for. */
export async function openStage(options: { isDevelopment?: boolean } = {}) {
  const localnet = await startLocalnet({ port: 0, pace: 0 });
  const pages = await servePages(options);
  const browser = await chromium.launch({
    executablePath: needChromium(),
    args: ['--no-sandbox', '--disable-dev-shm-usage', hostRules(localnet.urls)],
  });
  return {
    localnet,

    /** Each has a device of its own. */
    newPage: () => browser.newPage({ viewport: { width: 390, height: 844 }, hasTouch: true }),

    async open(page: Page, name: string): Promise<Page> {
      await page.goto(`${pages.url}/${name}`, { timeout: 0 });
      return page;
    },

    /** The paths that the app asks for because of `cause`, until it has been quiet for a second. */
    async requestsAfter(cause: () => Promise<unknown>): Promise<string[]> {
      await localnet.control.requests();
      await cause();
      const requests: string[] = [];
      for (let quiet = 0; quiet < 10; quiet++) {
        await new Promise((resolve) => setTimeout(resolve, 100));
        const counts = Object.entries(await localnet.control.requests());
        if (counts.length > 0) quiet = 0;
        requests.push(...counts.flatMap(([path, count]) => Array<string>(count).fill(path)));
      }
      return requests;
    },

    async close() {
      await browser.close();
      await pages.close();
      await localnet.close();
    },
  };
}

export const countOf = (requests: readonly string[], part: string) =>
  requests.filter((path) => path.includes(part)).length;

export const row = (name: string, measured: string | number, expected: string | number) =>
  console.log(`${name.padEnd(62)}${`${measured}`.padStart(14)}${`${expected}`.padStart(14)}`);

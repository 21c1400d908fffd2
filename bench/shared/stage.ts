import type { Page } from '@playwright/test';
import { hostRules, startLocalnet } from '../../localnet/start';
import { newPage, openBrowser, phone } from '../../scripts/browser';
import { servePages } from '../../scripts/servePages';

interface PagesOptions {
  /** Only a development build names components and modules, and counts renders. */
  isDevelopment?: boolean;
  browserArgs?: string[];
}

/** Test pages in a browser. */
async function openPages({ isDevelopment, browserArgs = [] }: PagesOptions = {}) {
  const pages = await servePages({ isDevelopment });
  const browser = await openBrowser(...browserArgs);
  return {
    /** Each has a device of its own. */
    newPage: () => newPage(browser, { viewport: phone, hasTouch: true }),

    async open(page: Page, name: string): Promise<Page> {
      await page.goto(`${pages.url}/${name}`, { timeout: 0 });
      return page;
    },

    async close() {
      await browser.close();
      await pages.close();
    },
  };
}

/** They come by the clock, whatever is measured. */
const cardPolls = ['/account/state', '/v2/account/list', '/v2/public/accounts', '/v2/profile/get'];

/** Test pages over a local network whose blocks come when they are asked for. */
export async function openStage({ isDevelopment }: Pick<PagesOptions, 'isDevelopment'> = {}) {
  const localnet = await startLocalnet({ port: 0, pace: 0 });
  const pages = await openPages({ isDevelopment, browserArgs: [hostRules(localnet.urls)] });
  return {
    ...pages,
    localnet,

    /** The paths that the app asks for because of `cause`, until it has been quiet for a second. */
    async requestsAfter(cause: () => Promise<unknown>, { withCardPolls = false } = {}): Promise<string[]> {
      await localnet.control.requests();
      await cause();
      const requests: string[] = [];
      for (let quiet = 0; quiet < 10; quiet++) {
        await new Promise((resolve) => setTimeout(resolve, 100));
        const counts = Object.entries(await localnet.control.requests()).filter(
          ([path]) => withCardPolls || !cardPolls.includes(path),
        );
        if (counts.length > 0) quiet = 0;
        requests.push(...counts.flatMap(([path, count]) => Array<string>(count).fill(path)));
      }
      return requests;
    },

    async close() {
      await pages.close();
      await localnet.close();
    },
  };
}

export const countOf = (requests: readonly string[], part: string) =>
  requests.filter((path) => path.includes(part)).length;

import type { Page } from '@playwright/test';

declare global {
  var ranModules: string[];
}

/** Notes each module that runs from the next load of the page on. Only a development build names them. */
export const noteModules = (page: Page) => page.addInitScript(wrapDefine);

/** Paths of the app's own modules that have run. */
export const ownModules = (page: Page): Promise<string[]> =>
  page.evaluate(() => globalThis.ranModules.filter((name) => name.startsWith('src/')));

function wrapDefine() {
  globalThis.ranModules = [];

  type Define = (run: (...args: unknown[]) => void, id: number, needs: unknown, name?: string) => void;
  let define: Define;
  Object.defineProperty(globalThis, '__d', {
    configurable: true,
    set: (original: Define) => {
      define = (run, id, needs, name) => {
        const noted = (...args: unknown[]) => {
          if (name) globalThis.ranModules.push(name);
          return run(...args);
        };
        original(noted, id, needs, name);
      };
    },
    get: () => define,
  });
}

import { chromium, type Page } from '@playwright/test';
import { Address } from '@/ton/address';
import { toBase64 } from '@/ton/bytes';
import type { TestHook } from '../e2e/pages/app';
import { needChromium } from '../scripts/chromium';
import { servePages } from '../scripts/servePages';

declare global {
  var testHook: TestHook;
  var ranModules: string[];
  var rootDrawings: number;
  var __REACT_DEVTOOLS_GLOBAL_HOOK__: {
    supportsFiber: boolean;
    renderers: Map<number, unknown>;
    inject(): number;
    onCommitFiberUnmount(): void;
    onCommitFiberRoot(id: number, root: { current: unknown }): void;
  };
}

/** Notes each module that runs, and how often the root draws. Only a development build names both. */
function watch() {
  globalThis.ranModules = [];
  globalThis.rootDrawings = 0;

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

  interface Fiber {
    type: unknown;
    flags: number;
    child: Fiber | null;
    sibling: Fiber | null;
  }
  const find = (fiber: Fiber | null): Fiber | null => {
    if (!fiber || (typeof fiber.type === 'function' && fiber.type.name === 'Navigation')) return fiber;
    return find(fiber.child) ?? find(fiber.sibling);
  };
  let last: Fiber | null = null;
  globalThis.__REACT_DEVTOOLS_GLOBAL_HOOK__ = {
    supportsFiber: true,
    renderers: new Map(),
    inject: () => 1,
    onCommitFiberUnmount() {},
    onCommitFiberRoot: (_id, root) => {
      const found = find(root.current as Fiber);
      // React marks what it draws. What a commit leaves alone stays the same object, with its old mark.
      if (found && found !== last && found.flags & 1) globalThis.rootDrawings++;
      last = found;
    },
  };
}

const wallet = {
  app_state: JSON.stringify({
    version: 2,
    selected: 0,
    addresses: [
      {
        address: new Address(0, new Uint8Array(32)).toString(),
        publicKey: toBase64(new Uint8Array(32)),
        secretKeyEnc: 'AQ==',
        utilityKey: 'AQ==',
      },
    ],
  }),
  'passcode-state': 'set',
  [`backup_${new Address(0, new Uint8Array(32))}`]: 'true',
};

const served = await servePages({ isDevelopment: true });
const browser = await chromium.launch({ executablePath: needChromium(), args: ['--no-sandbox'] });

async function start(stored: Record<string, string>): Promise<Page> {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 } });
  const page = await context.newPage();
  page.on('pageerror', (error) => console.error(error));
  // The script runner names functions through a helper that pages don't have.
  await page.addInitScript('globalThis.__name = (named) => named');
  await page.addInitScript((stored) => {
    for (const [key, value] of Object.entries(stored)) localStorage.setItem(`quillon/default/${key}`, value);
  }, stored);
  await page.addInitScript(watch);
  await page.goto(`${served.url}/app`, { timeout: 0 });
  await page.waitForFunction(() => globalThis.testHook?.stack().length === 1);
  const first = await page.evaluate(() => testHook.stack()[0]);
  const own = await page.evaluate(() => ranModules.filter((name) => name.startsWith('src/')).length);
  console.log(`own modules run until "${first}" is drawn`.padEnd(56), own);
  return page;
}

await start({});
const page = await start(wallet);
await page.waitForTimeout(1000);
const redraws = await page.evaluate(async () => {
  const settle = () => new Promise((done) => setTimeout(done, 100));
  const before = rootDrawings;
  for (let count = 0; count < 10; count++) {
    testHook.open('Security');
    await settle();
    testHook.open('Home');
    await settle();
  }
  return { before, after: rootDrawings };
});
if (redraws.before === 0) throw new Error('The first drawing of the root was not seen');
console.log('redraws of the root while ten screens open and close'.padEnd(56), redraws.after - redraws.before);
await browser.close();
await served.close();

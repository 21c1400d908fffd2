import { chromium, type Page } from '@playwright/test';
import { Address } from '@/ton/address';
import { toBase64 } from '@/ton/bytes';
import type { TestHook } from '../e2e/pages/app';
import { needChromium } from '../scripts/chromium';
import { servePages } from '../scripts/servePages';
import { noteCommits, takeDrawn } from './shared/commits';

declare global {
  var testHook: TestHook;
  var ranModules: string[];
}

/** Notes each module that runs. Only a development build names them. */
function noteModules() {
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
  await noteCommits(page);
  await page.addInitScript((stored) => {
    for (const [key, value] of Object.entries(stored)) localStorage.setItem(`quillon/default/${key}`, value);
  }, stored);
  await page.addInitScript(noteModules);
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
const drawnRoots = async () => (await takeDrawn(page)).filter((name) => name === 'Navigation').length;
if ((await drawnRoots()) === 0) throw new Error('The first drawing of the root was not seen');
await page.evaluate(async () => {
  const settle = () => new Promise((done) => setTimeout(done, 100));
  for (let count = 0; count < 10; count++) {
    testHook.open('Security');
    await settle();
    testHook.open('Home');
    await settle();
  }
});
console.log('redraws of the root while ten screens open and close'.padEnd(56), await drawnRoots());
await browser.close();
await served.close();

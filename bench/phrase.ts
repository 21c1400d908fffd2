import { chromium } from '@playwright/test';
import type { TestHook } from '../e2e/pages/app';
import { needChromium } from '../scripts/chromium';
import { servePages } from '../scripts/servePages';

declare global {
  var testHook: TestHook;
  var fieldDrawings: number;
}

/** Counts how often React draws a field of the phrase entry. Only a development build names them. */
function watch() {
  interface Fiber {
    type: unknown;
    flags: number;
    child: Fiber | null;
    sibling: Fiber | null;
  }
  globalThis.fieldDrawings = 0;
  let seen = new Set<Fiber>();
  const fields = (fiber: Fiber | null, found: Set<Fiber>): Set<Fiber> => {
    for (let one = fiber; one; one = one.sibling) {
      if (typeof one.type === 'function' && one.type.name === 'WordInput') found.add(one);
      else fields(one.child, found);
    }
    return found;
  };
  Object.assign(globalThis, {
    __REACT_DEVTOOLS_GLOBAL_HOOK__: {
      supportsFiber: true,
      renderers: new Map(),
      inject: () => 1,
      onCommitFiberUnmount() {},
      onCommitFiberRoot: (_id: number, root: { current: unknown }) => {
        const now = fields(root.current as Fiber, new Set());
        // What a commit leaves alone stays the same object, with its old mark.
        for (const field of now) if (!seen.has(field) && field.flags & 1) globalThis.fieldDrawings++;
        seen = now;
      },
    },
  });
}

const served = await servePages({ isDevelopment: true });
const browser = await chromium.launch({ executablePath: needChromium(), args: ['--no-sandbox'] });
const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
// The script runner names functions through a helper that pages don't have.
await page.addInitScript('globalThis.__name = (named) => named');
await page.addInitScript(watch);
await page.goto(`${served.url}/app`, { timeout: 0 });
await page.waitForFunction(() => globalThis.testHook?.stack().length === 1);
await page.evaluate(() => testHook.open('WalletImport'));
await page.getByRole('textbox').first().click();

/** Fields drawn by each of the keys, the slowest of them first. */
async function drawnBy(keys: string): Promise<number> {
  const counts: number[] = [];
  for (const key of keys === 'Enter' ? [keys] : keys) {
    await page.waitForTimeout(100);
    const before = await page.evaluate(() => fieldDrawings);
    await page.keyboard.press(key);
    await page.waitForTimeout(100);
    counts.push((await page.evaluate(() => fieldDrawings)) - before);
  }
  return Math.max(...counts);
}

const first = await page.evaluate(() => fieldDrawings);
if (first < 24) throw new Error('The first drawing of the fields was not seen');
console.log('fields redrawn by one keystroke in the phrase entry'.padEnd(56), await drawnBy('hosp'));
console.log('fields redrawn by Return, which goes on to the next'.padEnd(56), await drawnBy('Enter'));
await browser.close();
await served.close();

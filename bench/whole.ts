import type { Page } from '@playwright/test';
import type { ScreenForm } from '../e2e/pages/app';
import { setVisibility } from '../e2e/support/device';
import { openFullPhone } from '../e2e/support/fullPhone';
import { sampleWallets } from '../localnet/people';
import { noteCommits, takeDrawn } from './shared/commits';
import { firstScreenScripts, kilobytes } from './shared/firstScreen';
import { countFrames, noteFrames, scroll } from './shared/frames';
import { noteHandles, takeHandles } from './shared/handles';
import { noteModules, ownModules } from './shared/modules';
import { median, row } from './shared/report';
import { openStage } from './shared/stage';

/** All answers are there, and the last of them is in the cache. */
const SETTLED_SECONDS = 15;

/** Home itself, what only a hardware wallet opens, and the lock, which no key closes. */
const staying = /^(Home|Wallet|Wallet-Stack|AppAuth|AppStartAuth|Ledger.+|StakingPoolSelectorLedger)$/;

/** Components that draw one row of home each. */
const rows = ['CoinItem', 'JettonRow', 'ExtraCurrencyItem', 'PoolRow', 'OrderItemView', 'NuvelaAccountItem'];

type Stage = Awaited<ReturnType<typeof openStage>>;

/** A phone with every feature in use, on home. Its time is the real one: with a stopped clock there would be no frames. */
async function openPhone(stage: Stage): Promise<Page> {
  const page = await stage.newPage();
  page.setDefaultTimeout(180_000);
  page.on('pageerror', (error) => console.error(error));
  page.clock.runFor = (milliseconds) => page.waitForTimeout(Number(milliseconds));
  return openFullPhone(stage.localnet, (name) => stage.open(page, name));
}

async function reload(page: Page): Promise<void> {
  await page.reload();
  await page.waitForFunction(() => globalThis.testHook?.stack().length === 1);
}

async function measureStart(): Promise<void> {
  row('Scripts of the first screen, gzipped, KB', kilobytes(await firstScreenScripts()), 'under 1300');
  const stage = await openStage({ isDevelopment: true });
  const page = await openPhone(stage);
  await noteModules(page);
  await reload(page);
  row('Own modules run until "Home" is drawn', (await ownModules(page)).length, 'under 450');
  await stage.close();
}

await measureStart();

const stage = await openStage();
const { control } = stage.localnet;
const page = await openPhone(stage);

/** With blocks that touch none of the wallets. */
async function pass(seconds: number): Promise<void> {
  for (let second = 0; second < seconds; second += 5) {
    await control.blocks({ count: 1 });
    await page.waitForTimeout(5000);
  }
}

/** A line for each thing, with how often it is there. */
function list(things: readonly string[]): void {
  const counts = Map.groupBy(things, (thing) => thing);
  for (const thing of [...counts.keys()].sort()) console.log(`  ${counts.get(thing)!.length} ${thing}`);
}

async function measureQuiet(): Promise<void> {
  await noteCommits(page);
  await reload(page);
  await pass(SETTLED_SECONDS);
  const first = await page.evaluate(() => globalThis.commits.find((commit) => commit.includes('WalletCard'))!);
  row("Components in home's first drawing", first.length, 'under 600');

  await takeDrawn(page);
  await control.fund({ address: `${sampleWallets.v4R2.wallet.address}`, amount: '12500000000' });
  await control.blocks();
  await page.waitForTimeout(3000);
  const drawn = await takeDrawn(page);
  row('REZA arrives: rows drawn', drawn.filter((name) => rows.includes(name)).length, 1);

  const minute = () => stage.requestsAfter(() => pass(60), { withCardPolls: true });
  const polls = await minute();
  // A countdown is drawn alone. In the browser each of its texts has a provider inside.
  const commits = await page.evaluate(() => globalThis.commits.splice(0));
  const others = commits.filter((commit) => !commit.every((name) => /Countdown|LocaleProvider/.test(name))).flat();
  row('A quiet minute on home: components drawn, but for countdowns', others.length, 0);
  list(others);
  row('The same: requests', polls.length, 'only polls');
  list(polls);

  await setVisibility(page, 'hidden');
  await stage.requestsAfter(() => page.waitForTimeout(1000));
  const hidden = await minute();
  row('A minute in the background: requests', hidden.length, 0);
  list(hidden);
  await setVisibility(page, 'visible');
}

/** Switches between the two wallets and ends on the first, then builds the tree anew. */
async function switchAndReboot(): Promise<void> {
  for (let count = 1; count <= 50; count++) {
    await page.evaluate((index) => testHook.selectWallet(index), count % 2);
    await page.waitForTimeout(300);
  }
  for (let count = 0; count < 10; count++) {
    await page.evaluate(() => testHook.reboot());
    await page.waitForTimeout(1000);
  }
}

async function measureHandles(): Promise<void> {
  await noteHandles(page);
  await reload(page);
  await pass(SETTLED_SECONDS);
  const start = await takeHandles(page, () => pass(60), Math.max);
  await switchAndReboot();
  await pass(SETTLED_SECONDS);
  // Whatever is left behind is there all the time.
  const left = await takeHandles(page, () => pass(60), Math.min);
  for (const handle of start) {
    const index = left.indexOf(handle);
    if (index >= 0) left.splice(index, 1);
  }
  row('50 switches, 10 reboots: sockets, timers and listeners left open', left.length, 0);
  list(left);
}

/** In bytes, without what the tools themselves hold. */
async function heapSize(): Promise<number> {
  const devTools = await page.context().newCDPSession(page);
  await page.waitForTimeout(2000);
  await devTools.send('Runtime.discardConsoleEntries');
  await devTools.send('HeapProfiler.collectGarbage');
  const { usedSize } = await devTools.send('Runtime.getHeapUsage');
  await devTools.detach();
  return usedSize;
}

async function openAndClose(form: ScreenForm): Promise<void> {
  await page.evaluate((form) => testHook.openForm(form), form);
  await page.waitForTimeout(200);
  // One screen may stand on another, or in a tab of its own.
  for (let count = 0; count < 3; count++) await page.evaluate(() => testHook.back());
  await page.waitForFunction(() => testHook.stack().length === 1);
}

async function measureScreens(): Promise<void> {
  const forms = (await page.evaluate(() => testHook.forms())).filter(([route]) => !staying.test(route));
  const open = async (from: number, to: number) => {
    for (let count = from; count < to; count++) await openAndClose(forms[count % forms.length]!);
  };
  // The code and the answers of all features are there to stay.
  await open(0, forms.length);
  await open(0, 20);
  const before = await heapSize();
  await open(20, 200);
  const factor = (await heapSize()) / before;
  row('200 screens opened and closed: heap against that after 20', factor.toFixed(2), 'under 1.2');
}

/** The machine has other work too, so it is the middle one of several runs that counts. */
async function measureFrames(): Promise<void> {
  await noteFrames(page);
  await reload(page);
  for (const [wallet, tab] of ['Home', 'History'].entries()) {
    // The second has the long history.
    await page.evaluate((index) => testHook.selectWallet(index), wallet);
    await page.getByRole('tablist').getByText(tab).click();
    await pass(SETTLED_SECONDS);
    const missed: number[] = [];
    for (let run = 0; run < 7; run++) missed.push((await countFrames(page, () => scroll(page))).missed);
    row(`Frames missed while scrolling "${tab}"`, median(missed), 0);
  }
}

try {
  await measureQuiet();
  await measureHandles();
  await measureScreens();
  await measureFrames();
} finally {
  await stage.close();
}

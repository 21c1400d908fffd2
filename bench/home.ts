import { chromium, type Page } from '@playwright/test';
import { Address } from '@/ton/address';
import { fillDevice, phrase } from '../e2e/device';
import { people, sendFrom } from '../localnet/people';
import { APP_PORT, startLocalnet } from '../localnet/start';
import { jettonTransfer, walletOf } from '../localnet/ton/jettons';
import { needChromium } from '../scripts/chromium';
import { servePages } from '../scripts/servePages';

/** What a commit of React drew: the names of its components, each as often as it was drawn. */
type Commit = string[];

declare global {
  var commits: Commit[];
  var frameTimes: number[];
}

/** React tells this hook of each commit, in a published build too. */
function watch() {
  interface Fiber {
    type: unknown;
    flags: number;
    child: Fiber | null;
    sibling: Fiber | null;
    alternate: Fiber | null;
  }
  const visit = (fiber: Fiber, commit: Commit) => {
    // React marks what it draws.
    if (typeof fiber.type === 'function' && fiber.flags & 1) commit.push(fiber.type.name);
    // What a commit leaves alone stays the same object, with its old marks.
    if (fiber.alternate && fiber.alternate.child === fiber.child) return;
    for (let child = fiber.child; child; child = child.sibling) visit(child, commit);
  };
  globalThis.commits = [];
  globalThis.__REACT_DEVTOOLS_GLOBAL_HOOK__ = {
    supportsFiber: true,
    renderers: new Map(),
    inject: () => 1,
    onCommitFiberUnmount() {},
    onCommitFiberRoot: (_id, root) => {
      const commit: Commit = [];
      visit(root.current as Fiber, commit);
      if (commit.length > 0) globalThis.commits.push(commit);
    },
  };
  globalThis.frameTimes = [];
  const note = (time: number) => {
    globalThis.frameTimes.push(time);
    requestAnimationFrame(note);
  };
  requestAnimationFrame(note);
}

const localnet = await startLocalnet({ port: 0, pace: 0 });
const { control } = localnet;
const pages = await servePages();
const rules = Object.values(localnet.urls).map(
  (url, index) => `MAP 127.0.0.1:${APP_PORT + index} ${new URL(url).host}`,
);
const browser = await chromium.launch({
  executablePath: needChromium(),
  args: ['--no-sandbox', '--disable-dev-shm-usage', `--host-resolver-rules=${rules.join(', ')}`],
});
const page = await browser.newPage({ viewport: { width: 390, height: 844 }, hasTouch: true });
const openPage = async (name: string): Promise<Page> => {
  await page.goto(`${pages.url}/${name}`, { timeout: 0 });
  return page;
};

const line = (name: string, value: string | number, expected: string | number) =>
  console.log(`${name.padEnd(62)}${`${value}`.padStart(14)}${`${expected}`.padStart(14)}`);

interface Cost {
  requests: string[];
  drawn: Commit;
}

/** What the app does because of `cause`, until it has been quiet for a second. */
async function cost(cause: () => Promise<unknown>): Promise<Cost> {
  await control.requests();
  await page.evaluate(() => {
    globalThis.commits = [];
  });
  await cause();
  const requests: string[] = [];
  for (let quiet = 0; quiet < 10; quiet++) {
    await page.waitForTimeout(100);
    const paths = Object.entries(await control.requests()).flatMap(([path, count]) => Array<string>(count).fill(path));
    if (paths.length > 0) quiet = 0;
    requests.push(...paths);
  }
  return { requests, drawn: await page.evaluate(() => globalThis.commits.flat()) };
}
const requestsFor = ({ requests }: Cost, part: string) => requests.filter((path) => path.includes(part)).length;
const timesDrawn = (drawn: Commit, ...names: string[]) => drawn.filter((name) => names.includes(name)).length;
const rows = ['JettonRow', 'ExtraCurrencyItem', 'TonProduct', 'SpecialJetton'];

const FRAME = 1000 / 60;
const median = (values: number[]) => values.toSorted((a, b) => a - b)[values.length >> 1]!;

/** Frames that didn't come in time while `move` lasted, and how many there were to come. */
async function countFrames(move: () => Promise<unknown>): Promise<{ missed: number; all: number }> {
  await page.waitForTimeout(300);
  await page.evaluate(() => {
    globalThis.frameTimes = [];
  });
  await move();
  const times = await page.evaluate(() => globalThis.frameTimes);
  const all = Math.round((times.at(-1)! - times[0]!) / FRAME);
  return { missed: all - (times.length - 1), all };
}

const COUNT = 200;
const section = (name: string) => page.getByRole('button', { name, exact: true }).first();
const fold = async () => {
  await section('Tokens').click();
  await page.waitForTimeout(400);
};
const scroll = async () => {
  const devTools = await page.context().newCDPSession(page);
  const gesture = { x: 200, y: 600, gestureSourceType: 'touch', speed: 1200 } as const;
  await devTools.send('Input.synthesizeScrollGesture', { ...gesture, yDistance: -500 });
  await devTools.send('Input.synthesizeScrollGesture', { ...gesture, yDistance: 500 });
};

/** The machine has other work too, so it is the middle one of several runs that counts. */
async function measureMotion(label: string, expected: { [move: string]: string }) {
  const moves = { unfolding: fold, scrolling: scroll, folding: fold };
  const runs: Record<string, Awaited<ReturnType<typeof countFrames>>[]> = { unfolding: [], scrolling: [], folding: [] };
  const { drawn } = await cost(async () => {
    for (let run = 0; run < 7; run++) {
      for (const [name, move] of Object.entries(moves)) runs[name]!.push(await countFrames(move));
    }
  });
  for (const [name, counts] of Object.entries(runs)) {
    const missed = median(counts.map((count) => count.missed));
    line(
      `${label}: frames missed while ${name}`,
      `${missed} of ${median(counts.map(({ all }) => all))}`,
      expected[name]!,
    );
  }
  line(`${label}: rows drawn by all of that`, timesDrawn(drawn, ...rows), 0);
}

try {
  await page.addInitScript('globalThis.__name = (named) => named');
  await page.addInitScript(watch);
  await fillDevice(openPage, { wallets: [{ phrase }] });
  const account = await page.evaluate(
    () => JSON.parse(localStorage.getItem('quillon/default/app_state')!).addresses[0],
  );
  const owner = Address.parse(account.address);
  const boris = people.boris.wallet.address;
  const tokens = await control.jettons({ address: owner.toString(), count: COUNT });
  // The most valuable come first, and those were made last.
  const [listedToken, tokenBelow] = [tokens.at(-1)!, tokens[0]!];
  for (const jetton of [listedToken, tokenBelow]) {
    await control.fund({ address: boris.toString(), amount: '1000000000', jetton });
  }
  await control.blocks();
  await openPage('app');
  await section('Tokens').waitFor();
  // The cache is written once a second.
  await page.waitForTimeout(2000);
  await page.reload();
  await section('Tokens').waitFor();
  await page.waitForTimeout(500);
  const commits = await page.evaluate(() => globalThis.commits);
  line('', 'measured', 'expected');
  const first = commits.find((commit) => commit.includes('WalletCard'))!;
  const withRows = commits.find((commit) => commit.includes('JettonRow'))!;
  line(`Components in the first drawing of home, with ${COUNT} tokens`, first.length, 'trial: 86');
  line('Components in the drawing that brings the folded rows', withRows.length, 'trial: 1054');

  await fold();
  // Until the first block, nothing is read of the chain. Questions about tokens then wait for more of them.
  await cost(() => control.blocks({ count: 2 }));
  await page.waitForTimeout(1500);
  const send = async (jetton: string) => {
    const chain = localnet.world.ton.mainnet;
    const wallet = walletOf(chain, Address.parse(jetton), boris)!;
    const transfer = jettonTransfer({ wallet, from: boris, to: owner, amount: 500_000_000n });
    sendFrom(chain, people.boris, localnet.world.now(), transfer);
    await control.blocks();
  };
  const listed = await cost(() => send(listedToken));
  line('A listed token arrives: requests for hints', requestsFor(listed, '/hints/'), 1);
  line('A listed token arrives: rows drawn', timesDrawn(listed.drawn, ...rows), 1);
  const below = await cost(() => send(tokenBelow));
  line('A token further down arrives: rows drawn', timesDrawn(below.drawn, ...rows), 0);

  const payment = await cost(async () => {
    await control.fund({ address: owner.toString(), amount: '12500000000' });
    await control.blocks();
  });
  line('REZA arrives: requests for the balance', requestsFor(payment, '/lite'), 1);
  line('REZA arrives: rows drawn', timesDrawn(payment.drawn, ...rows), 1);
  line('REZA arrives: times that the amount is drawn', timesDrawn(payment.drawn, 'CardAmount'), 1);

  const strangers = await cost(async () => {
    await control.fund({ address: boris.toString(), amount: '1' });
    await control.blocks();
  });
  line('REZA arrives among strangers: requests', strangers.requests.length, 0);
  line('REZA arrives among strangers: components drawn', strangers.drawn.length, 0);

  await fold();
  await measureMotion('Motion', { unfolding: '0', scrolling: '0', folding: '0' });
  const devTools = await page.context().newCDPSession(page);
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: 6 });
  await measureMotion('Six times slower', {
    unfolding: 'trial: 8-19',
    scrolling: 'trial: 0',
    folding: 'trial: 5-17',
  });
} finally {
  await browser.close();
  await pages.close();
  await localnet.close();
}

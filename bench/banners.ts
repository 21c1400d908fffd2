/*
 * Measures what the home screen does without being asked: drawings, requests, view events and
 * reconnections. Each measure opens its own page through `openHome`, and all share one stage, so
 * they run one after another. Time is the page's installed clock, which the measures push forward,
 * so ten minutes pass in far less real time. Drawings are read with `takeDrawn`, which is also
 * called just to throw away what came before the measured step.
 */
import type { Page } from '@playwright/test';
import { fillDevice } from '../e2e/support/device';
import { button } from '../e2e/support/screen';
import { serverBanner } from '../e2e/support/serverBanner';
import { sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { noteCommits, takeDrawn } from './shared/commits';
import { row } from './shared/report';
import { countOf, openStage } from './shared/stage';

const TEN_MINUTES = 600_000;
/**
 * Picks out the request stream by its address, both to answer it in `quietHome` and to count it in
 * `closingServer`.
 */
const STREAM = /wallet-request.*watch/;
const address = sampleWallets.v5R1.wallet.address.toString();

const stage = await openStage();
const { control } = stage.localnet;

/**
 * `prepare` runs after the device is filled and before the app opens, so the routes that it sets
 * catch the app's first requests. The clock, too, is installed before the app can start a timer.
 */
async function openHome(prepare?: (page: Page) => Promise<unknown>): Promise<Page> {
  const page = await stage.newPage();
  page.setDefaultTimeout(180_000);
  await noteCommits(page);
  await fillDevice((name) => stage.open(page, name), { wallets: [{ phrase: samplePhrase }], hiddenBanners: [] });
  await prepare?.(page);
  await page.clock.install();
  await stage.requestsAfter(async () =>
    button(await stage.open(page, 'app'), 'Tokens')
      .first()
      .waitFor(),
  );
  return page;
}

/** Stops the page's clock, so that nothing happens but what is caused. */
async function standStill(page: Page): Promise<void> {
  // The clock still runs between reading the time and pausing, and it can't be paused at a moment
  // that has passed. Hence the five seconds ahead.
  await page.clock.pauseAt((await page.evaluate(() => Date.now())) + 5000);
  await page.waitForTimeout(1000);
}

/** The service's heartbeats come by the real clock, so this server is the bench itself. */
async function quietHome() {
  const streams: { send(frame: string): void }[] = [];
  const page = await openHome((page) => page.routeWebSocket(STREAM, (stream) => void streams.push(stream)));
  await standStill(page);
  let drawn = 0;
  // Forty steps of 15 seconds make the ten minutes.
  for (let time = 0; time < TEN_MINUTES; time += 15_000) {
    await stage.requestsAfter(() => page.clock.fastForward(15_000));
    // What the passing of time itself drew is dropped here, so `drawn` grows only by what follows
    // the two frames.
    await takeDrawn(page);
    // The newest stream, in case the app has opened another. The row for opened streams would show
    // that.
    for (const event of ['heartbeat', 'pong']) streams.at(-1)!.send(JSON.stringify({ event, data: {} }));
    await page.waitForTimeout(100);
    drawn += (await takeDrawn(page)).length;
  }
  row('ten minutes on a quiet home: request streams opened', streams.length, 1);
  row('ten minutes on a quiet home: components drawn for their frames', drawn, 0);
  await page.close();
}

async function closingServer() {
  const page = await openHome();
  await standStill(page);
  let [opened, closed] = [0, 0];
  // Added once home is open, so the stream that it already had counts neither as opened nor as
  // closed, and the two numbers stay comparable.
  page.on('websocket', (socket) => {
    if (!STREAM.test(socket.url())) return;
    opened++;
    socket.on('close', () => closed++);
  });
  await control.walletRequestDrop({ always: true });
  for (let time = 0; time < TEN_MINUTES; time += 1000) {
    // Connections open and close in real time while the page's clock stands. The clock moves on
    // only when each counted stream has closed, and the 30 ms give a new one time to appear.
    do await page.waitForTimeout(30);
    while (closed < opened);
    await page.clock.fastForward(1000);
  }
  // There are 600 steps of a second, so an app that tried again every second would reach about
  // 600. Under 100 takes waits that grow longer.
  row('a server that closes each connection at once: in ten minutes', opened, 'under 100');
  await control.walletRequestDrop();
  await page.close();
}

/**
 * Reading also empties the list, so each call covers the time since the one before.
 */
const rowsDrawn = async (page: Page) =>
  (await takeDrawn(page)).filter((name) => /^(JettonRow|ExtraCurrencyItem)/.test(name)).length;

async function banners() {
  // Set before home opens, so that the first answer to the app already carries the banner.
  await control.cardInvite({ address, answer: { allowed: true, banners: [serverBanner(101, 'One card')] } });
  const page = await openHome();
  await button(page, 'Tokens').first().click();
  await stage.requestsAfter(() => button(page, /^Coffee Club/).waitFor());
  // Shows that the names still match, and clears the count before the banner is closed. Without
  // it, renamed rows would pass as zero drawings.
  if ((await rowsDrawn(page)) === 0) throw new Error('The rows have other names now');
  await stage.requestsAfter(() => button(page, 'Close').first().click());
  row('closing a banner: token rows drawn', await rowsDrawn(page), 0);

  // Each block is waited for by itself, so ten blocks can't melt into one round of requests.
  for (let block = 0; block < 10; block++) await stage.requestsAfter(() => control.blocks({ count: 1 }));
  const requests = await stage.requestsAfter(async () => {
    await page.clock.fastForward(TEN_MINUTES + 1000);
    // The tab asks again for what has grown stale.
    await page.getByRole('tablist').getByText('Settings').click();
    await button(page, 'Security').waitFor();
  });
  const calls = await page.evaluate(() => testHook.outsideCalls);
  // Each goes to the app's project and to the card service's.
  const views = calls.filter(({ args }) => args.includes('nuvela_banner_view')).length / 2;
  row(`view events of one banner, through ten blocks and ${countOf(requests, '/v2/invite')} refetch`, views, 1);
  await page.close();
}

async function longList() {
  const page = await openHome((page) =>
    page.route('**/hints/full/**', async (route) => {
      const url = new URL(route.request().url());
      const { hints } = (await (await fetch(stage.localnet.urls.service + url.pathname)).json()) as {
        hints: { jetton: object }[];
      };
      // A thousand copies of the third hint that differ in name alone, from Token 0 to Token 999.
      const many = Array.from({ length: 1000 }, (_, index) => ({
        ...hints[2],
        jetton: { ...hints[2]!.jetton, name: `Token ${index}` },
      }));
      // The page asks another origin, and the browser would withhold an answer without this
      // header.
      await route.fulfill({
        json: { hints: many, addressesIndex: {} },
        headers: { 'access-control-allow-origin': '*' },
      });
    }),
  );
  await page.evaluate(() => testHook.open('ProductsList', { type: 'jettons' }));
  const mounted = page.getByRole('button', { name: /^Token \d/ });
  // The wheel turns whatever lies under the mouse, so the mouse has to be over the list.
  await mounted.first().hover();
  let most = 0;
  // Scrolls until the last token is mounted and counts the rows before each turn of the wheel. A
  // list that mounted everything at once would end this loop before its first count.
  while (!(await button(page, /^Token 999 /).count())) {
    most = Math.max(most, await mounted.count());
    await page.mouse.wheel(0, 3000);
    await page.waitForTimeout(200);
  }
  row('the full list with 1,000 tokens: most rows mounted', most, 'under 40');
}

try {
  // `quietHome` and the others share the local network's state, so none may overlap. The stage
  // closes even if one of them throws.
  for (const measure of [banners, longList, closingServer, quietHome]) await measure();
} finally {
  await stage.close();
}

/*
 * Measures the browser tab with 200 listings and 50 connected apps: requests, builds of the index,
 * drawn rows and moves of the carousel. The listings and the connected apps are put in place
 * before the app opens. `cost` wraps one action and returns its requests together with the work
 * from `takeWork`, which joins the engine's call counts with the drawn components. The steps build
 * on each other in one page, from before the tab's first opening to an opening after a reload.
 */
import { chip, pane, rowOf, searchBox, showTab } from '../e2e/support/browserTab';
import { openHome } from '../e2e/support/home';
import { sampleWallets } from '../localnet/people';
import { appOrigin } from '../localnet/service';
import { noteCommits, takeDrawn } from './shared/commits';
import { row } from './shared/report';
import { countOf, openStage } from './shared/stage';

const LISTINGS = 200;
const BANNERS = 5;
const CONNECTED = 50;
const ROWS = ['BrowserBanner', 'BrowserCategory', 'BrowserListItem', 'ProductButton', 'ConnectionButton'];

/**
 * Functions and components are found by name below, so the build has to keep their names.
 */
const stage = await openStage({ isDevelopment: true });
/**
 * Ids 0 to 4 become banners and the other 195 list items. The remainder by ten spreads them over
 * ten groups: listing 37 falls into group 7. They run from the epoch until a day from now, so none
 * expires during the bench.
 */
const banners = Array.from({ length: LISTINGS }, (_, id) => ({
  id,
  title: `Listing ${id}`,
  banner_type: id < BANNERS ? 'bannerItem' : 'listItem',
  category: JSON.stringify({ id: `group ${id % 10}`, title: `Group ${id % 10}` }),
  product_url: appOrigin('page'),
  start_date: 0,
  expiration_date: Date.now() + 86_400_000,
  enabled: true,
}));
await stage.localnet.control.document({ name: 'browserListings', value: { banners } });

const apps = Array.from({ length: CONNECTED }, (_, index) => {
  const url = `${appOrigin('webApp')}/${index}`;
  const manifestUrl = `${appOrigin('webApp')}/tonconnect-manifest.json`;
  return [url, { url, name: `Connected ${index}`, iconUrl: '', manifestUrl, date: 0, autoConnectDisabled: false }];
});

const page = await stage.newPage();
page.setDefaultTimeout(120_000);
await noteCommits(page);
// Runs before the page's own scripts at each load, so the connected apps are there after the
// reload as well.
await page.addInitScript(
  ([key, value]) => localStorage.setItem(key!, value!),
  [
    `quillon/persistence/${sampleWallets.v5R1.wallet.address}/tonconnect.extensions`,
    JSON.stringify(Object.fromEntries(apps)),
  ],
);

const devTools = await page.context().newCDPSession(page);
await devTools.send('Profiler.enable');
// With `callCount` the engine counts calls; otherwise it would only note whether a function ran.
await devTools.send('Profiler.startPreciseCoverage', { callCount: true });

/** What was done since the last call. */
async function takeWork() {
  const { result } = await devTools.send('Profiler.takePreciseCoverage');
  // Taking the coverage sets the counters back to zero. A function's first range is its whole
  // body, so that range's count is the number of calls.
  const builds = result
    .flatMap(({ functions }) => functions)
    .filter(({ functionName }) => functionName === 'buildDAppIndex');
  return {
    builds: builds.reduce((sum, { ranges }) => sum + ranges[0]!.count, 0),
    rows: (await takeDrawn(page)).filter((name) => ROWS.includes(name)).length,
  };
}

async function cost(cause: () => Promise<unknown>) {
  // Throws away the work done before the cause.
  await takeWork();
  const requests = await stage.requestsAfter(cause);
  const work = await takeWork();
  return { ...work, listings: countOf(requests, '/quillon/banners'), statistics: countOf(requests, '/apps/catalog') };
}

async function openTab() {
  await showTab(page, 'Browser');
  // The last listing, number 199, stands for the whole list having arrived.
  await rowOf(page, `Listing ${LISTINGS - 1}`).waitFor();
}

const start = await stage.requestsAfter(() => openHome((name) => stage.open(page, name)));
row(
  'Catalogue and listing requests before the tab is opened',
  countOf(start, '/quillon/') + countOf(start, '/apps/'),
  0,
);

const opening = await cost(openTab);
row('First opening: requests for listings, statistics', `${opening.listings}, ${opening.statistics}`);
row('First opening: index builds, rows drawn', `${opening.builds}, ${opening.rows}`);

/**
 * Nine letters and a space make the ten keys.
 */
const typing = await cost(() => searchBox(page).pressSequentially('connected '));
row('Ten keys typed: index builds, listing rows drawn', `${typing.builds}, ${typing.rows}`, '0, 0');
// Clearing draws as well, but outside `cost`, whose next call drops it.
await searchBox(page).clear();

const scrolling = await cost(async () => {
  await pane(page).hover();
  // Forty turns of 20 pixels, 800 in all, as a hand would scroll, and not in one leap.
  for (let step = 0; step < 40; step++) await page.mouse.wheel(0, 20);
});
/**
 * The carousel's scrolling element is four levels above its first link. Another wrapper in between
 * would need another step here.
 */
const carousel = pane(page).getByRole('link').first().locator('xpath=../../../..');
/**
 * Waits for the end of a scroll that the carousel starts by itself, so the measure spans an
 * advance whatever its interval.
 */
const nextMove = () =>
  carousel.evaluate((list) => new Promise((end) => list.addEventListener('scrollend', () => end(0))));
const advance = await cost(nextMove);
row('Scrolling a pane, one advance of the carousel: rows drawn', `${scrolling.rows}, ${advance.rows}`, '0, 0');

/** A hidden list doesn't scroll, so this counts what it is asked to do. */
async function movesWithin(milliseconds: number): Promise<number> {
  await page.evaluate(() => {
    const { dataset } = document.body;
    dataset.moves = '0';
    // From here on nothing scrolls through this method until the reload; calls are only counted. A
    // second call of `movesWithin` starts again from zero.
    Element.prototype.scroll = () => {
      dataset.moves = `${Number(dataset.moves) + 1}`;
    };
  });
  await page.waitForTimeout(milliseconds);
  return page.evaluate(() => Number(document.body.dataset.moves));
}
await showTab(page, 'Settings');
row('30 s on another tab: moves of the carousel', await movesWithin(30_000), 0);
await showTab(page, 'Browser');
// The counterpart to the zeros: it shows that the carousel does move through the counted method.
row('Back on the tab: it moves again', (await movesWithin(5000)) > 0 ? 'yes' : 'no', 'yes');
await chip(page, 'Extensions').click();
await page.waitForTimeout(1000);
row('10 s on another pane: moves of the carousel', await movesWithin(10_000), 0);

await page.reload();
await page.getByRole('tablist').waitFor();
/**
 * Nothing is to be requested now, so the listings must come from what the app kept across the
 * reload.
 */
const again = await cost(openTab);
row('Opening after a reload: requests for listings, statistics', `${again.listings}, ${again.statistics}`, '0, 0');
await stage.close();

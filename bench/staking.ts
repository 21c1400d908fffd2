/*
 * Counts the requests and redraws that staking causes, at the start, after single blocks and while
 * nobody touches the page. The script sets the pace of the local network as it goes: quick blocks
 * for the start, none by the clock while single blocks are measured, and one a second for the idle
 * screens. All steps share one page and follow each other through the app.
 */
import { fillDevice } from '../e2e/support/device';
import { people } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { noteCommits, takeDrawn } from './shared/commits';
import { row } from './shared/report';
import { countOf, openStage } from './shared/stage';

const stage = await openStage();
const { control } = stage.localnet;
const page = await stage.newPage();
const openPage = (name: string) => stage.open(page, name);

const matching = (requests: string[], pattern: RegExp) => requests.filter((path) => pattern.test(path)).length;
const button = (name: string | RegExp) => page.getByRole('button', { name }).first();

/** The names of the components that are drawn, each with how often. */
async function drawnWhileIdle(): Promise<string> {
  // Waits for a second without requests, so that late answers don't count as idle drawing.
  await stage.requestsAfter(async () => {});
  await takeDrawn(page);
  await page.waitForTimeout(10_000);
  // The browser toolkit draws one of these for each text.
  const drawn = (await takeDrawn(page)).filter((name) => name !== 'LocaleProvider');
  // If A, B and A were drawn, this gives "2 A, 1 B". With nothing drawn the text is empty and
  // becomes "0".
  const counts = [...new Set(drawn)].map((name) => `${drawn.filter((one) => one === name).length} ${name}`);
  return counts.join(', ') || '0';
}

/**
 * The block is asked for only after `cause` is done, so that it can include the change.
 */
const afterBlock = (cause: () => Promise<unknown>) => stage.requestsAfter(() => cause().then(() => control.blocks()));

try {
  await noteCommits(page);
  await fillDevice(openPage, { wallets: [{ phrase: samplePhrase }] });
  const start = await stage.requestsAfter(async () => {
    await openPage('app');
    await button(/Start Earning/).waitFor();
    // Until the first block, nothing is read of the chain.
    await control.pace({ ms: 300 });
    await page.getByRole('progressbar').waitFor({ state: 'detached' });
  });
  // Back to blocks on request, so that each step below sees just its own.
  await control.pace({ ms: 0 });
  row('', 'measured', 'expected');
  row('A first start: get_member runs', countOf(start, '/get_member'), 8);
  row('A first start without a stake: requests to the indexer', matching(start, /^\/(status|indexer)\//), 0);

  const strangers = await afterBlock(() =>
    control.fund({ address: people.boris.wallet.address.toString(), amount: '1' }),
  );
  row('A block among strangers: staking requests', matching(strangers, /staking|usde|\/run\/|indexer|^\/config\//), 0);
  const ofPool = await afterBlock(() => control.endCycle({ pool: 'Nominators 2' }));
  row('A block touches a pool in which nothing waits: get_member runs', countOf(ofPool, '/get_member'), 0);

  // Blocks keep coming during the idle seconds, so the rows also show whether a block alone
  // redraws anything.
  await control.pace({ ms: 1000 });
  row('Ten idle seconds on home: components drawn', await drawnWhileIdle(), 0);
  await button('Add new product').click();
  await button(/^Nominators 1/).waitFor();
  row('Ten idle seconds on the list of pools', await drawnWhileIdle(), 'countdowns');
  await button(/^Nominators 1/).click();
  await page.getByText('Next cycle').waitFor();
  row("Ten idle seconds on a pool's screen", await drawnWhileIdle(), 'and the ring');
} finally {
  await stage.close();
}

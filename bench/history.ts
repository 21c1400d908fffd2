/*
 * Gives an account 5000 numbered entries, scrolls its history to the end while payments keep
 * arriving, and prints what was measured beside what is expected. Most steps go through `cost`,
 * which throws away the record of earlier drawing, runs one cause and then reads what it made the
 * page draw and request. A listener on the page's requests fills `cursors` and `firstPages` all
 * the while, so their totals mean something only at the moment they are read. The order of the
 * sections counts: the scroll leaves the list at its end, where the first payment is measured
 * before the jump back to the top.
 */
import { fillDevice } from '../e2e/support/device';
import { historyList, openHistory, scrollBy, textsInSight } from '../e2e/support/history';
import { pay } from '../e2e/support/send';
import { people, sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { noteCommits, takeDrawn } from './shared/commits';
import { row } from './shared/report';
import { countOf, openStage } from './shared/stage';

const COUNT = 5000;
const ARRIVALS = 20;

const stage = await openStage();
const { control } = stage.localnet;
const page = await stage.newPage();
const openPage = (name: string) => stage.open(page, name);
const me = sampleWallets.v5R1.wallet.address.toString();

/** The TON cursors of all requests for later pages. */
const cursors: string[] = [];
let firstPages = 0;
page.on('request', (request) => {
  // A request without a body would give null below, and taking `cursor` out of null throws.
  if (request.method() !== 'POST' || !request.url().endsWith('/transactions/v3')) return;
  const { cursor } = request.postDataJSON();
  // Only an explicit null marks page one. Where `solana` is absent the comparison sees undefined,
  // and the request counts as one for a later page.
  if (cursor.solana?.before === null) firstPages++;
  else cursors.push(cursor.ton.lt);
});

const settledRows = (drawn: string[]) => drawn.filter((name) => name === 'TransactionView').length;

async function cost(cause: () => Promise<unknown>) {
  await takeDrawn(page);
  const requests = await stage.requestsAfter(cause);
  const drawn = await takeDrawn(page);
  return { requests, drawn, rows: settledRows(drawn) };
}

async function payment(from: keyof typeof people, to = me) {
  await control.payment({ from, to, amount: '1000000000' });
  await control.blocks();
}

/** Once the list has drawn all that a jump brought into sight. */
async function numbersInSight(): Promise<number[]> {
  // Two readings in a row must agree, with a scroll by nothing between them. Since `last` begins
  // empty, a list without texts returns an empty array at once.
  for (let last = ''; ; await scrollBy(page, 0)) {
    const texts = await textsInSight(page);
    if (texts.join() === last) return texts.flatMap((text) => text.match(/No\. (\d+)$/)?.slice(1) ?? []).map(Number);
    last = texts.join();
  }
}

/** Gives the numbers of the comments in the order in which they came into sight, and how many rows were mounted. */
async function scrollToEnd() {
  const numbers: number[] = [];
  const mounted = { early: 0, all: 0 };
  let before: number[] = [];
  for (let arrived = 0; ; ) {
    const isWhole = (await historyList(page).getByRole('progressbar').count()) === 0;
    const inSight = await numbersInSight();
    // Successive screens overlap, so only what follows the last known number is new: after a
    // screen ending in 4995, the screen 4997, 4996, 4995, 4994 adds just 4994. If that number is
    // gone from sight, or on the first pass, indexOf gives -1 and the whole screen is added.
    numbers.push(...inSight.slice(inSight.indexOf(before.at(-1)!) + 1));
    before = inSight;
    mounted.all = Math.max(mounted.all, await page.getByTestId('transfer').count());
    if (numbers.length <= 100) mounted.early = mounted.all;
    // Spreads the payments evenly: one for each 250 entries, the first after 125 and the twentieth
    // after 4875. No more than one is sent in a pass.
    if (numbers.length > ((arrived + 0.5) * COUNT) / ARRIVALS) {
      arrived++;
      await payment('alice');
    }
    // A list that can't scroll further may still be waiting for its next page. It is over only if
    // no progress bar was there when this pass began.
    if (!(await scrollBy(page, 640)) && isWhole) return { numbers, mounted };
  }
}

/** Characters of the saved answers of all histories. */
const savedHistory = () =>
  page.evaluate(async () => {
    // IndexedDB answers by events, and `result` may be read only after the success event, hence a
    // promise around each request.
    const open = indexedDB.open('quillon/query');
    await new Promise((done) => open.addEventListener('success', done));
    const read = open.result.transaction('texts').objectStore('texts').get('queryCache');
    await new Promise((done) => read.addEventListener('success', done));
    const saved: { queryKey: unknown[] }[] = JSON.parse(read.result).clientState.queries;
    return JSON.stringify(saved.filter(({ queryKey }) => queryKey.includes('transactions'))).length;
  });

try {
  await noteCommits(page);
  await control.fund({ address: people.restricted.wallet.address.toString(), amount: '5000000000' });
  await control.history({ address: me, count: COUNT });
  await control.blocks();
  await fillDevice(openPage, { wallets: [{ phrase: samplePhrase }] });
  await page.clock.install();
  await openPage('app');
  await openHistory(page);
  // The result is dropped: this only lets the work that two new blocks cause finish before the
  // scroll.
  await cost(() => control.blocks({ count: 2 }));
  await page.getByText(`No. ${COUNT}`).waitFor();

  const { numbers, mounted } = await scrollToEnd();
  const distinct = new Set(numbers).size;
  row('', 'measured', 'expected');
  row(`To the end while ${ARRIVALS} payments arrive: entries missing`, COUNT - distinct, 0);
  row('The same: entries doubled', numbers.length - distinct, 0);
  // The newest entry comes first, so numbers must fall: 4990 followed by 4992 counts once. The
  // first has no predecessor, and a comparison with undefined is false.
  row('The same: entries out of order', numbers.filter((number, index) => number > numbers[index - 1]!).length, 0);
  row('Requests for later pages', cursors.length, 'about 163');
  row('Cursors asked for twice', cursors.length - new Set(cursors).size, 0);
  row('Most rows mounted up to entry 100', mounted.early, 'under 40');
  row('Most rows mounted up to the end', mounted.all, 'under 40');

  // Takes up what the scroll still causes, which would else be charged to the payment below.
  await cost(() => page.waitForTimeout(500));
  row('Alice pays, at the end of the list: rows drawn', (await cost(() => payment('alice'))).rows, 'at most 2');
  await cost(() => scrollBy(page, -1e9));
  const { rows, requests } = await cost(() => payment('alice'));
  // Sometimes 2: the list takes a new row for an average one, and draws another at its far end again if it turns out lower.
  row('Alice pays, at the top: rows drawn', rows, 1);
  row('The same: requests for the balance', countOf(requests, '/lite'), 1);
  row('The same: requests for history', countOf(requests, '/transactions/'), 1);
  row('The same: requests for the list of tokens', countOf(requests, '/hints/full'), 0);
  row('The same: requests for other hints', countOf(requests, '/hints/') - countOf(requests, '/hints/full'));

  const newSender = await cost(() => payment('restricted'));
  row('A new sender: requests for contract information', countOf(newSender.requests, '/contract/info'), 1);
  row('A new sender: requests to the register of services', countOf(newSender.requests, '/service-address/check'), 1);

  const strangers = await cost(() => payment('alice', people.boris.wallet.address.toString()));
  row('A payment among strangers: requests', strangers.requests.length, 0);
  row('A payment among strangers: components drawn', strangers.drawn.length, 0);

  await page.getByRole('tab', { name: 'Home' }).click();
  await pay(page, { to: people.boris.wallet.address.toString(), amount: '1' });
  await cost(() => openHistory(page));
  // The counter has run since the page was made, so only the difference belongs to the 30 seconds.
  // The `cost` above has likewise cleared the record of drawing.
  const readBefore = firstPages;
  await page.waitForTimeout(30_000);
  row('30 s with a pending transfer: settled rows drawn', settledRows(await takeDrawn(page)), 0);
  row('The same: reads of page one', firstPages - readBefore, 'at most 6');

  row('History in the snapshot, KB', Math.round((await savedHistory()) / 1000), 'under 300');
} finally {
  await stage.close();
}

/*
 * Measures what the app asks for and renders when the chain changes: a payment to the wallet, one
 * among strangers, 200 jettons and the arrival of one more. Each step runs through `cost`, which
 * pairs the requests with the renders they led to. The steps build on one another:
 * `measureJettons` needs the address found at the start and replaces the page, and
 * `measureSnapshot` then examines the cache that this page has filled. The `finally` block closes
 * the stage even when a step throws.
 */
import { Address } from '@/ton/address';
import { fillDevice } from '../e2e/support/device';
import { phrase } from '../e2e/support/phrase';
import { people, sendFrom } from '../localnet/people';
import { jettonTransfer, walletOf } from '../localnet/ton/jettons';
import { row } from './shared/report';
import { countOf, openStage } from './shared/stage';

// React counts renders in development builds alone.
const stage = await openStage({ isDevelopment: true });
const { localnet } = stage;
const { control } = localnet;
let page = await stage.newPage();
/**
 * It reads `page` at each call, so after `measureJettons` has put a new page there, the same
 * function opens that one.
 */
const openPage = (name: string) => stage.open(page, name);

interface Cost {
  requests: string[];
  renders: Record<string, number>;
}

async function cost(cause: () => Promise<unknown>): Promise<Cost> {
  // Renders are cleared before the cause and read only after its requests have gone quiet, so
  // those that follow an answer count too.
  await page.evaluate(() => {
    globalThis.renders = {};
  });
  const requests = await stage.requestsAfter(cause);
  return { requests, renders: await page.evaluate(() => globalThis.renders) };
}

const COUNT = 200;
/** What pictures, settings and the parts of the page beside balance and tokens ask for. */
const beside = /^\/(pictures|storage|appconfig|contract|service-address|gasless|usde|v2\/rates)/;

async function measureJettons(owner: Address) {
  const chain = localnet.world.ton.mainnet;
  const boris = people.boris.wallet.address;
  const [jetton = ''] = await control.jettons({ address: owner.toString(), count: COUNT });
  // Boris gets 1,000,000,000 units now and sends half of them below. This also creates the jetton
  // wallet that `walletOf` must find there.
  await control.fund({ address: boris.toString(), amount: '1000000000', jetton });
  await control.blocks();

  // Its block stream would go on asking beside the next one's.
  await page.close();
  page = await stage.newPage();
  await fillDevice(openPage, { wallets: [{ phrase }] });
  const start = await cost(async () => {
    await openPage('sync');
    // The last of the numbered tokens stands for the whole list. An exact match is needed, as
    // other texts may contain the same letters.
    await page.getByText(`TOK${COUNT}`, { exact: true }).waitFor();
    await firstBalance();
  });
  const ofSync = start.requests.filter((path) => !beside.test(path));
  row(`${COUNT} jettons, empty cache: requests`, ofSync.length, 'at most 8');

  const arrival = await cost(async () => {
    const wallet = walletOf(chain, Address.parse(jetton), boris)!;
    const transfer = jettonTransfer({ wallet, from: boris, to: owner, amount: 500_000_000n });
    sendFrom(chain, people.boris, localnet.world.now(), transfer);
    await control.blocks();
  });
  row('One jetton arrives: requests for hints', countOf(arrival.requests, '/hints/'), 1);
  row(`One jetton arrives: rows rendered of ${COUNT}`, arrival.renders.token ?? 0, 1);

  const batches: string[] = [];
  // The listener is in place before the click, or the first batches could be missed.
  page.on('console', (message) => {
    const [, event] = /\[jetton-wallet\] (reads|took)/.exec(message.text()) ?? [];
    if (event) batches.push(event);
  });
  await page.getByText('Read all jetton wallets').click();
  await page.getByText(`${COUNT} of ${COUNT} jetton wallets read`).waitFor();
  // Even places must hold "reads" and odd ones "took". Two reads in a row put a "reads" at place 1
  // and give "no". An empty list passes, so this row means something only beside the number of
  // batches.
  const isOrderly = batches.every((event, index) => event === (index % 2 === 0 ? 'reads' : 'took'));
  row('State of all jetton wallets: batches', batches.filter((event) => event === 'reads').length, 20);
  row('State of all jetton wallets: one batch at a time', isOrderly ? 'yes' : 'no', 'yes');
}

/** What the device holds once all of that is known. */
async function measureSnapshot() {
  await page.waitForTimeout(1500);
  const { size, hints, restore, writes, copies } = await page.evaluate(async () => {
    const { queryClient, parse, hydrate } = globalThis.cache;
    // IndexedDB fires its events in a later task, so a listener added right after the request
    // still hears them.
    const open = indexedDB.open('quillon/query');
    await new Promise((done) => open.addEventListener('success', done));
    const read = open.result.transaction('texts').objectStore('texts').getAll();
    await new Promise((done) => read.addEventListener('success', done));
    const text = String(read.result[0]);

    // The clock starts once the text is in memory: the figure covers parsing and hydrating, not
    // the reading from IndexedDB.
    const from = performance.now();
    // The running client's own constructor gives a second, empty client, so restoring leaves the
    // live cache alone.
    const restored = new (queryClient.constructor as new () => typeof queryClient)();
    const { clientState } = parse(text) as { clientState: Parameters<typeof hydrate>[1] };
    hydrate(restored, clientState);
    const restore = performance.now() - from;
    const hints = JSON.stringify(restored.getQueriesData({ queryKey: ['hints', 'full'] })).length;

    let copies = 0;
    const getMutationCache = queryClient.getMutationCache.bind(queryClient);
    // Every copy of the cache begins with it.
    queryClient.getMutationCache = () => {
      copies++;
      return getMutationCache();
    };
    let writes = 0;
    const { put } = IDBObjectStore.prototype;
    IDBObjectStore.prototype.put = function (...given) {
      writes++;
      return put.apply(this, given);
    };
    // It is not awaited. The 2.5 seconds after it leave time for the refetch and for the snapshot
    // that is written then.
    queryClient.invalidateQueries({ queryKey: ['account'] });
    await new Promise((resolve) => setTimeout(resolve, 2500));
    return { size: text.length, hints, restore, writes, copies };
  });
  const megabytes = (bytes: number) => `${(bytes / 1e6).toFixed(2)} MB`;
  row('Snapshot: size', megabytes(size), '0.7 MB');
  row('Snapshot: of which hints', megabytes(hints), '0.25 MB');
  // Two copies for one write would give 2, which means that a copy was made and thrown away.
  row('Snapshot: copies for each write', copies / writes, 1);
  row('Snapshot: restored in', `${restore.toFixed(0)} ms`, '20 ms');
}

const balance = () => page.getByRole('status', { name: 'Balance' }).textContent();
async function firstBalance() {
  // A dash stands there until the balance is known. Each round makes a block, about ten a second,
  // to give the app something to react to. The loop has no limit of its own.
  while ((await balance())?.startsWith('–')) {
    await control.blocks({ count: 1 });
    await page.waitForTimeout(100);
  }
}

try {
  await fillDevice(openPage, { wallets: [{ phrase }] });
  await openPage('sync');
  const address = (await page.getByText(/^EQ/).textContent())!;
  const stranger = 'EQCD39VS5jcptHL8vMjEXrzGaRcCVYto7HUn4bpAOg8xqB2N';
  await firstBalance();

  row('', 'measured', 'expected');
  const payment = await cost(async () => {
    await control.fund({ address, amount: '12500000000' });
    await control.blocks();
  });
  // The amount has nine decimals, so 12500000000 shows as 12.5. Without this check a payment that
  // never arrived would pass for a cheap one.
  if (!(await balance())?.startsWith('12.5')) throw new Error(`The payment did not arrive: ${await balance()}`);
  row('Payment: requests for the balance', countOf(payment.requests, '/lite'), 1);
  row('Payment: all requests', payment.requests.length, 'at most 2');
  row('Payment: renders of the balance', payment.renders.balance ?? 0, 1);

  const strangers = await cost(async () => {
    await control.fund({ address: stranger, amount: '1' });
    await control.blocks();
  });
  row('Payment among strangers: requests', strangers.requests.length, 0);
  row('Payment among strangers: renders', Object.keys(strangers.renders).length, 0);

  await measureJettons(Address.parse(address));
  await measureSnapshot();
} finally {
  await stage.close();
}

/*
 * Measures the home screen of a wallet with 200 tokens: how much its first drawing holds, what
 * arriving tokens and coins make it request and redraw, and how many frames it misses in motion.
 * The device and the chain are prepared first, then the page is loaded twice, so that the second
 * load starts from a written cache. `cost` ties requests and drawn components to one cause, and
 * `timesDrawn` picks the rows out of them. The list is folded or unfolded by one and the same
 * click, so the sections depend on the state that the one before leaves.
 */
import { Address } from '@/ton/address';
import { fillDevice } from '../e2e/support/device';
import { phrase } from '../e2e/support/phrase';
import { people, sendFrom } from '../localnet/people';
import { jettonTransfer, walletOf } from '../localnet/ton/jettons';
import { noteCommits, takeDrawn } from './shared/commits';
import { countFrames, noteFrames, scroll } from './shared/frames';
import { median, row } from './shared/report';
import { countOf, openStage } from './shared/stage';

const stage = await openStage();
const { localnet } = stage;
const { control } = localnet;
const page = await stage.newPage();
const openPage = (name: string) => stage.open(page, name);

interface Cost {
  requests: string[];
  drawn: string[];
}

async function cost(cause: () => Promise<unknown>): Promise<Cost> {
  await takeDrawn(page);
  const requests = await stage.requestsAfter(cause);
  return { requests, drawn: await takeDrawn(page) };
}
/**
 * Counts drawings, not different components: one row drawn three times gives 3.
 */
const timesDrawn = (drawn: string[], ...names: string[]) => drawn.filter((name) => names.includes(name)).length;
const rows = ['JettonRow', 'ExtraCurrencyItem', 'TonProduct', 'SpecialJetton'];

const COUNT = 200;
const section = (name: string) => page.getByRole('button', { name, exact: true }).first();
/**
 * A toggle that doesn't look at the present state. The call before the arriving tokens unfolds the
 * list, the one after them folds it, and `measureMotion` must find it folded. The wait leaves time
 * for the motion to end.
 */
const fold = async () => {
  await section('Tokens').click();
  await page.waitForTimeout(400);
};

/** The machine has other work too, so it is the middle one of several runs that counts. */
async function measureMotion(label: string, expected: { [move: string]: string }) {
  // Entries are walked in the order written here, so each run unfolds, scrolls and folds, and
  // leaves the list as it found it for the next.
  const moves = { unfolding: fold, scrolling: () => scroll(page), folding: fold };
  const runs: Record<string, Awaited<ReturnType<typeof countFrames>>[]> = { unfolding: [], scrolling: [], folding: [] };
  const { drawn } = await cost(async () => {
    for (let run = 0; run < 7; run++) {
      for (const [name, move] of Object.entries(moves)) runs[name]!.push(await countFrames(page, move));
    }
  });
  for (const [name, counts] of Object.entries(runs)) {
    // The middle is taken separately for missed and for all frames, so the two numbers in a row
    // may stem from different runs.
    const missed = median(counts.map((count) => count.missed));
    row(
      `${label}: frames missed while ${name}`,
      `${missed} of ${median(counts.map(({ all }) => all))}`,
      expected[name]!,
    );
  }
  row(`${label}: rows drawn by all of that`, timesDrawn(drawn, ...rows), 0);
}

try {
  await noteCommits(page);
  await noteFrames(page);
  await fillDevice(openPage, { wallets: [{ phrase }] });
  const account = await page.evaluate(
    () => JSON.parse(localStorage.getItem('quillon/default/app_state')!).addresses[0],
  );
  const owner = Address.parse(account.address);
  const boris = people.boris.wallet.address;
  const tokens = await control.jettons({ address: owner.toString(), count: COUNT });
  // The most valuable come first, and those were made last.
  const [listedToken, tokenBelow] = [tokens.at(-1)!, tokens[0]!];
  // Boris must own both tokens before `send` can find his wallets for them. He gets 1,000,000,000
  // units of each and later sends half.
  for (const jetton of [listedToken, tokenBelow]) {
    await control.fund({ address: boris.toString(), amount: '1000000000', jetton });
  }
  await control.blocks();
  await openPage('app');
  await section('Tokens').waitFor();
  // The cache is written once a second.
  await page.waitForTimeout(2000);
  // A reload gives the page new globals, so the commits read below belong to this second load
  // alone.
  await page.reload();
  await section('Tokens').waitFor();
  // Once a commit with a token row exists, the lookup of `withRows` below can't come back empty.
  await page.waitForFunction(() => globalThis.commits.some((commit) => commit.includes('JettonRow')));
  const commits = await page.evaluate(() => globalThis.commits);
  row('', 'measured', 'expected');
  // The earliest commit with the card stands for the first drawing. Rows that arrive in a later
  // commit are counted apart.
  const first = commits.find((commit) => commit.includes('WalletCard'))!;
  const withRows = commits.find((commit) => commit.includes('JettonRow'))!;
  row(`Components in the first drawing of home, with ${COUNT} tokens`, first.length, 300);
  row('Components in the drawing that brings the folded rows', withRows.length, 380);

  await fold();
  // Until the first block, nothing is read of the chain. Questions about tokens then wait for more of them.
  await cost(() => control.blocks({ count: 2 }));
  await page.waitForTimeout(1500);
  // The transfer is put straight into the local chain and not sent through the page, so what
  // `cost` sees is only the page's answer to it.
  const send = async (jetton: string) => {
    const chain = localnet.world.ton.mainnet;
    const wallet = walletOf(chain, Address.parse(jetton), boris)!;
    const transfer = jettonTransfer({ wallet, from: boris, to: owner, amount: 500_000_000n });
    sendFrom(chain, people.boris, localnet.world.now(), transfer);
    await control.blocks();
  };
  const listed = await cost(() => send(listedToken));
  row('A listed token arrives: requests for hints', countOf(listed.requests, '/hints/'), 1);
  row('A listed token arrives: rows drawn', timesDrawn(listed.drawn, ...rows), 1);
  const below = await cost(() => send(tokenBelow));
  row('A token further down arrives: rows drawn', timesDrawn(below.drawn, ...rows), 0);

  const payment = await cost(async () => {
    await control.fund({ address: owner.toString(), amount: '12500000000' });
    await control.blocks();
  });
  row('REZA arrives: requests for the balance', countOf(payment.requests, '/lite'), 1);
  row('REZA arrives: requests for history', countOf(payment.requests, '/transactions/'), 1);
  row('REZA arrives: rows drawn', timesDrawn(payment.drawn, ...rows), 1);
  row('REZA arrives: times that the amount is drawn', timesDrawn(payment.drawn, 'CardAmount'), 1);

  const strangers = await cost(async () => {
    await control.fund({ address: boris.toString(), amount: '1' });
    await control.blocks();
  });
  // Boris is paid and not the owner, so the open page should have nothing to do.
  row('REZA arrives among strangers: requests', strangers.requests.length, 0);
  row('REZA arrives among strangers: components drawn', strangers.drawn.length, 0);

  await fold();
  await measureMotion('Motion', { unfolding: '0', scrolling: '0', folding: '0' });
  // Such a session exists only in Chromium. The slowdown stays in force on this page, which is why
  // this measurement comes last.
  const devTools = await page.context().newCDPSession(page);
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: 6 });
  await measureMotion('Six times slower', {
    unfolding: '8 to 19',
    scrolling: '0',
    folding: '5 to 17',
  });
} finally {
  await stage.close();
}

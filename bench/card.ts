/*
 * Measures what the card's side of home costs while it polls, in the background, when a balance
 * changes, during a payment's countdown and in the card's web app. The device is filled and
 * enrolled first, then the clock is stopped, and `pass` moves it second by second. `cost` returns
 * the requests and drawings of one step, and `noneBut` reports the drawings that the step doesn't
 * explain. The steps share one page, so each leaves the state that the next begins with.
 */
import { enrol, switchMode } from '../e2e/support/card';
import { enterPasscode, fillDevice, setVisibility } from '../e2e/support/device';
import { site } from '../e2e/support/pages';
import { button } from '../e2e/support/screen';
import { sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { noteCommits, takeDrawn } from './shared/commits';
import { row } from './shared/report';
import { countOf, openStage } from './shared/stage';

const [STATUS, LIST] = ['/account/state', '/v2/account/list'];
const address = `${sampleWallets.v5R1.wallet.address}`;

// Only a development build names the rows.
const stage = await openStage({ isDevelopment: true });
const { control } = stage.localnet;
/**
 * The sample accounts exist before the app starts. The second one gets the money later.
 */
const { accounts } = await control.cardUser({ address, sample: true });
const page = await stage.newPage();
page.setDefaultTimeout(180_000);
const openPage = (name: string) => stage.open(page, name);
// Installed before the app opens, so that its timers all belong to this clock.
await page.clock.install({ time: new Date() });
await fillDevice(openPage, { wallets: [{ phrase: samplePhrase }], lock: true });
await noteCommits(page);
await openPage('app');
await enterPasscode(page, '1234');
await page.getByText('Wallet 1').waitFor();
await enrol(page);
await switchMode(page);
await page.getByText('Prepaid cards').first().waitFor();

async function cost(cause: () => Promise<unknown>) {
  // Drops earlier drawings, so that the result belongs to the cause alone.
  await takeDrawn(page);
  const requests = await stage.requestsAfter(cause, { withCardPolls: true });
  return { requests, drawn: await takeDrawn(page) };
}

/** With the clock stopped, so that the machine's own speed counts for nothing. The block stream stays alive. */
async function pass(seconds: number) {
  for (let second = 0; second < seconds; second++) {
    // A block at second 0, 5, 10 and so on, which makes twelve in a minute.
    if (second % 5 === 0) await control.blocks({ count: 1 });
    await page.clock.runFor(1000);
    // Answers travel in real time, which the stopped clock doesn't give them. A minute therefore
    // takes at least six real seconds.
    await new Promise((resolve) => setTimeout(resolve, 100));
  }
}

/** Each name excuses one drawing. */
function noneBut(allowed: string[], label: string, drawn: string[]) {
  // A name is excused at its first place only. With `PaymentOtpTimer` allowed and drawn twice, the
  // second has an earlier index and is counted.
  const others = drawn.filter((name, index) => !allowed.includes(name) || drawn.indexOf(name) < index);
  row(label, others.length, 0);
  if (others.length > 0) console.log(`    ${others.join(' ')}`);
}

await page.clock.pauseAt((await page.evaluate(() => Date.now())) + 5000);
// Twenty seconds whose cost is ignored, so that work left from enrolling doesn't fall into the
// first minute.
await cost(() => pass(20));
row('', 'measured', 'expected');

const minute = await cost(() => pass(60));
// Four in 60 seconds, one for every 15.
row('A minute on home: status requests', countOf(minute.requests, STATUS), 4);
row('  list requests', countOf(minute.requests, LIST));
noneBut([], '  components drawn for these polls, which change nothing', minute.drawn);

// Hiding the page is a step of its own, so what it sets off isn't counted as background work.
await cost(() => setVisibility(page, 'hidden'));
row('A minute in the background: status requests', countOf((await cost(() => pass(60))).requests, STATUS), 0);
// Likewise, what the app catches up on after its return ends here, before the balance changes.
await cost(() => setVisibility(page, 'visible').then(() => pass(3)));

const change = await cost(async () => {
  await control.fund({ address: accounts[1]!.address, amount: '2000000000', comment: 'Top Up' });
  // The clock stands, so the app gets these two seconds to hear of the payment and ask for the
  // list.
  await pass(2);
});
row('One balance changes: list requests', countOf(change.requests, LIST), 1);
row('  account rows drawn', change.drawn.filter((name) => name === 'NuvelaAccountItem').length, 1);

await control.cardPayment({ address, amount: '12.50', currency: 'EUR', seconds: 3600 });
// Lets the payment's arrival be drawn first. The next second then holds nothing but the countdown.
await cost(() => pass(3));
await button(page, 'Accept').waitFor();
const { drawn } = await cost(() => pass(1));
row('A second of the countdown: times that it is drawn', drawn.filter((name) => name === 'PaymentOtpTimer').length, 1);
// The browser's toolkit draws the second inside every text: here inside that of the seconds.
noneBut(['PaymentOtpTimer', 'LocaleProvider'], '  components drawn outside it', drawn);

let documents = 0;
// Counts documents in frames too, so a web app that reloads for the new account would make it two.
page.on('request', (request) => {
  if (request.resourceType() === 'document') documents++;
});
// Waiting for the text below doesn't move a stopped clock, so the page's timers have to run by
// themselves again.
await page.clock.resume();
await page.evaluate(() => testHook.open('Nuvela', { type: 'accounts' }));
await site(page).getByText('Your accounts').waitFor();
await pass(30);
await control.cardAccount({ address, ticker: 'USDT' });
await pass(30);
row('A minute in the web app, with a new account: documents loaded', documents, 1);

await stage.close();

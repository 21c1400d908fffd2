/*
 * Runs a localnet-backed page through the swap feature and prints, next to an expected figure, how
 * many requests, draws and storage writes it causes. The parts share one page and run in order:
 * home without orders, home with five waiting orders, the same in the background, then the swap
 * form. Counters pile up between readings, so each part empties them first.
 */
import { setVisibility } from '../e2e/support/device';
import { openHome } from '../e2e/support/home';
import { button } from '../e2e/support/screen';
import { field } from '../e2e/support/send';
import { sampleWallets } from '../localnet/people';
import { placeOrder } from '../src/testing/exchange';
import { noteCommits, takeDrawn } from './shared/commits';
import { row } from './shared/report';
import { countOf, openStage } from './shared/stage';

const LIST = '/changelly/transactions';
const ORDERS = 5;

declare global {
  var writes: string[];
}

const stage = await openStage({ isDevelopment: true });
const page = await stage.newPage();
page.setDefaultTimeout(120_000);
await noteCommits(page);
await page.addInitScript(() => {
  // The native method is kept before it is replaced, since the wrapper would otherwise call itself
  // without end.
  const { setItem } = Storage.prototype;
  globalThis.writes = [];
  Storage.prototype.setItem = function (key, value) {
    writes.push(key);
    setItem.call(this, key, value);
  };
});

const lists = async (cause: () => Promise<unknown>) => countOf(await stage.requestsAfter(cause), LIST);
/** Unlike `requestsAfter`, it doesn't wait for quiet. */
async function listsInAMinute() {
  await stage.localnet.control.requests();
  await page.waitForTimeout(60_000);
  return (await stage.localnet.control.requests())[LIST] ?? 0;
}

const atStart = await lists(() => openHome((name) => stage.open(page, name)));
row('One minute on home without orders: requests for the list', atStart + (await listsInAMinute()), 1);

for (let made = 0; made < ORDERS; made++)
  await placeOrder(stage.localnet, { wallet: `${sampleWallets.v5R1.wallet.address}` });
await stage.localnet.control.requests();
await page.reload();
// Positions count from zero, so `nth(4)` appears only once the fifth order has its countdown.
await page
  .getByRole('timer')
  .nth(ORDERS - 1)
  .waitFor();
const first = (await stage.localnet.control.requests())[LIST] ?? 0;
await takeDrawn(page);
await page.evaluate(() => writes.splice(0));
row('The same with five waiting orders', first + (await listsInAMinute()), '12 or 13');
const drawn = await takeDrawn(page);
const count = (name: string) => drawn.filter((one) => one === name).length;
row('Rows drawn for those polls', count('OrderItemView'), 0);
row('Store writes of the marks', countOf(await page.evaluate(() => writes), 'changelly'), 0);
// 300 draws in 60 seconds over 5 orders give 1.00.
row('Components drawn for a second of a countdown', (count('OrderCountdown') / 60 / ORDERS).toFixed(2), 1);

// The count is dropped: this only lets requests already under way finish before the minute begins.
await lists(() => setVisibility(page, 'hidden'));
row('Requests for the list in a minute in the background', await listsInAMinute(), 0);
await setVisibility(page, 'visible');

await page.evaluate(() => testHook.open('ChangellyList', { currencyTo: 'usdton' }));
await button(page, /^TON TON/).click();
await field(page, 'Give').click();
const typing = await stage.requestsAfter(async () => {
  // Three keys 100 ms apart should end in a single estimate.
  await page.keyboard.type('500', { delay: 100 });
  await page.getByText(/^1 TON/).waitFor();
});
row('Estimates for "500" typed quickly', countOf(typing, '/changelly/estimate'), 1);
await stage.close();

/*
 * Checks that the token list picks up jettons which arrive while the app is open, and that
 * imitations of the dollar jetton are marked. Both tests send through `control`, make blocks and
 * let the page's clock run a minute before they read the list.
 */
import { sampleWallets } from '../localnet/people';
import { choose, expect, test, token } from './support/wallets';

const address = sampleWallets.v5R1.wallet.address.toString();

test('a jetton that arrives is listed within a minute', async ({ localnet: { control }, openPage }) => {
  const page = await openPage('sync');
  await choose(page, 'Wallet 2');
  await expect(token(page, 'BEAN')).toContainText('250');
  const { address: jetton } = await control.jetton({ name: 'Night Train', symbol: 'TRAIN', decimals: 3, usd: 4 });
  // Amounts are in the smallest units: at 3 decimals 12500 is 12.5, and the 1000 sent later makes
  // it 13.5.
  await control.fund({ address, jetton, amount: '12500' });
  await control.blocks();
  await page.clock.runFor(60_000);
  await expect(token(page, 'TRAIN')).toContainText('12.5');

  // From now on its wallet is known, and a block is enough.
  await control.fund({ address, jetton, amount: '1000' });
  await expect(token(page, 'TRAIN')).toContainText('13.5');
});

test('an imitation of the dollar jetton has the scam mark, wherever it is listed', async ({
  localnet: { control },
  openPage,
}) => {
  const page = await openPage('sync');
  await choose(page, 'Wallet 2');
  const genuine = token(page, 'USDT');
  await expect(genuine).toContainText('1 250');
  await expect(genuine).not.toContainText('SCAM');
  await control.imitation({ address, amount: '7000000' });
  await control.blocks();
  await page.clock.runFor(60_000);
  // This symbol ends in another character than `USDT`, which keeps both imitations apart from the
  // genuine row.
  const imitations = token(page, 'USD₮');
  await expect(imitations).toHaveCount(2);
  await expect(imitations.first()).toContainText('7');
  for (const imitation of await imitations.all()) await expect(imitation).toContainText('SCAM');
  await expect(genuine).toHaveCount(1);
  await expect(genuine).not.toContainText('SCAM');
});

import type { Page } from '@playwright/test';
import { samplePhrase } from '../localnet/sample';
import { fillDevice } from './device';
import { expect, test } from './localnet';

const token = (page: Page, name: string) =>
  page.getByRole('list', { name: 'Tokens' }).getByRole('listitem').filter({ hasText: name });

test.beforeEach(async ({ localnet, openPage }) => {
  await localnet.control.pace({ ms: 300 });
  await fillDevice(openPage, { wallets: [{ phrase: samplePhrase }] });
});

test('a jetton that arrives is listed within a minute', async ({ localnet: { control }, openPage }) => {
  const page = await openPage('sync');
  await expect(token(page, 'BEAN')).toContainText('250');
  const address = (await page.getByText(/^EQ/).textContent())!;
  const { address: jetton } = await control.jetton({ name: 'Night Train', symbol: 'TRAIN', decimals: 3, usd: 4 });
  await control.fund({ address, jetton, amount: '12500' });
  await control.blocks();
  await page.clock.runFor(60_000);
  await expect(token(page, 'TRAIN')).toContainText('12.5');

  // From now on its wallet is known, and a block is enough.
  await control.fund({ address, jetton, amount: '1000' });
  await expect(token(page, 'TRAIN')).toContainText('13.5');
});

test('an imitation of the dollar jetton has the scam mark, wherever it is listed', async ({ localnet, openPage }) => {
  const page = await openPage('sync');
  const genuine = token(page, 'USDT');
  await expect(genuine).toContainText('1 250');
  await expect(genuine).not.toContainText('SCAM');
  const address = (await page.getByText(/^EQ/).textContent())!;
  await localnet.control.imitation({ address, amount: '7000000' });
  await localnet.control.blocks();
  await page.clock.runFor(60_000);
  const imitations = token(page, 'USD₮');
  await expect(imitations).toHaveCount(2);
  await expect(imitations.first()).toContainText('7');
  for (const imitation of await imitations.all()) await expect(imitation).toContainText('SCAM');
  await expect(genuine).toHaveCount(1);
  await expect(genuine).not.toContainText('SCAM');
});

test('the last tokens are there while nothing answers', async ({ localnet: { control }, openPage }) => {
  const page = await openPage('sync');
  await expect(token(page, 'TALER')).toContainText('15');
  await expect(token(page, 'stREZA')).toContainText('42');
  const tokens = await page.getByRole('list', { name: 'Tokens' }).innerText();
  // The cache is written once a second.
  await page.clock.runFor(2000);
  await control.hold({ path: '/', times: 1e6 });
  await control.stream({ state: 'closed' });
  await page.reload();
  await expect(page.getByRole('list', { name: 'Tokens' })).toHaveText(tokens, { useInnerText: true });
});

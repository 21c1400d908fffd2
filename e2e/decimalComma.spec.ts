/*
 * Pays in a browser whose locale has a decimal comma, and searches confirmations and history for
 * amounts that still have a point. The steps build on each other: the stake has to be there before
 * the withdrawal, and the history is opened last to show both the withdrawal and the batch.
 */
import type { Page } from '@playwright/test';
import { toNano } from '@/ton/coins';
import { people, sampleWallets } from '../localnet/people';
import { payerNamed } from '../localnet/solana/payers';
import { findRow, historyList, openHistory } from './support/history';
import { openHome } from './support/home';
import { expect, test } from './support/localnet';
import { button, press } from './support/screen';
import { confirmPayment, edit, expectHome, field, recipientField } from './support/send';

const me = sampleWallets.v5R1.wallet.address;

test.describe.configure({ timeout: 180_000 });
// English words with German number formats, so the labels below still match while decimals take a
// comma.
test.use({ locale: 'en-DE' });

const shown = (page: Page, text: string | RegExp) => page.getByText(text, { exact: true }).filter({ visible: true });
const coins = (to: keyof typeof people, amount: string) => ({
  target: `${people[to].wallet.address}`,
  amount: toNano(amount),
});

/** Waits for the text, and reads the whole window. Only percentages keep their point. */
async function expectCommas(page: Page, text: string): Promise<void> {
  await expect(shown(page, text).first()).toBeVisible();
  // `4.50%` passes, because the lookahead refuses a further digit as well as the percent sign, so
  // the match can't stop short at `4.5`. `0.125 SOL` is caught with its whole line, which the
  // failure then shows.
  expect((await page.locator('body').innerText()).match(/.*\d\.\d+(?![\d%]).*/g)).toBeNull();
}

test('where a comma is the decimal sign, no amount of a Solana payment, a withdrawal or a batch has a point', async ({
  localnet: { control },
  openPage,
}) => {
  // Has to cover the batch below, which pays out 2501.359 in all.
  await control.fund({ address: `${me}`, amount: `${toNano('3000')}` });
  const page = await openHome(openPage);
  await press(page, 'Send');
  await recipientField(page).fill(payerNamed('newcomer').address);
  await press(page, 'Save');
  await edit(page, 'Amount', '0.125');
  await press(page, 'Continue');
  await expectCommas(page, '0,125 SOL');
  await confirmPayment(page);
  await expectHome(page);

  await button(page, /Earn up to 4\.50% with REZA/).click();
  await page.getByRole('group', { name: 'Best' }).getByRole('button').click();
  await press(page, 'Top Up');
  await field(page, 'Amount').fill('60.25');
  await press(page, 'Continue');
  await confirmPayment(page);
  await expectHome(page);
  await control.endCycle({});
  await press(page, 'Withdraw');
  // Typed with a comma, and read as one and 234 thousandths. The amounts before it went in with a
  // point, so the fields have to take both.
  await field(page, 'Amount').fill('1,234');
  await press(page, 'Continue');
  await expectCommas(page, 'Withdrawal request of 1,234 REZA');
  await confirmPayment(page);
  await expectHome(page);

  const batch = [coins('alice', '1.234'), coins('boris', '2500.125')];
  await page.evaluate((messages) => testHook.confirm({ messages }), batch);
  await expectCommas(page, '-2 500,125 REZA');
  await confirmPayment(page);
  await expectHome(page);
  await openHistory(page);
  await expect(historyList(page)).toContainText('2 500,125');
  await (await findRow(page, 'Withdrawal request of 1,234 REZA')).click();
  await expectCommas(page, '-0,350000000 REZA');
  await press(page, 'Close');
  await (await findRow(page, /2 500,1/)).click();
  await expectCommas(page, '2 500,125 REZA');
});

import { expect, type Page } from '@playwright/test';
import { enterPasscode } from './device';
import { button, press, stack } from './screen';

export const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });
export const recipientField = (page: Page) => field(page, 'Wallet address or domain');

export interface Payment {
  /** An address or a name. Without it the recipient is in the field already. */
  to?: string;
  /** What the asset's row in the picker reads, in part. The coin if absent. */
  asset?: string | RegExp;
  /** As it is typed, or "Max". */
  amount: string;
  comment?: string;
}

/** Fills the open send screen, up to "Continue". */
export async function fillPayment(page: Page, { to, asset, amount, comment }: Payment): Promise<void> {
  if (to) await recipientField(page).fill(to);
  await press(page, 'Save');
  if (asset) {
    await press(page, 'REZA');
    await page.getByRole('radio', { name: asset }).click();
  }
  if (amount === 'Max') await press(page, 'Max');
  else await edit(page, 'Amount', amount);
  if (comment) await edit(page, 'Message (optional)', comment);
}

/** Opens the section of a field, types, and closes it. */
export async function edit(page: Page, name: string, text: string): Promise<void> {
  await field(page, name).click();
  await field(page, name).fill(text);
  await press(page, 'Save');
}

/** From home to the confirmation. */
export async function composePayment(page: Page, payment: Payment): Promise<void> {
  await press(page, 'Send');
  await fillPayment(page, payment);
  await press(page, 'Continue');
  await expect(button(page, 'Confirm')).toBeVisible();
}

const confirmations = ['Transfer', 'LedgerSignTransfer', 'SolanaTransfer'];

/** "Continue" stands in the place of the button that confirms until the last receiver was in sight. */
export const readOn = (page: Page, name: string | RegExp) =>
  expect(async () => {
    // The published build has no hook, and whoever tests that reads nothing long.
    const top = await page.evaluate(() => ('testHook' in window ? testHook.stack().at(-1)! : ''));
    if ((await button(page, name).count()) === 0 && confirmations.includes(top))
      await button(page, 'Continue').click({ timeout: 500 });
    await expect(button(page, name)).toBeVisible({ timeout: 500 });
  }).toPass({ timeout: 30_000 });

/** On the confirmation, by default with the PIN code of `fillDevice`. */
export async function confirmPayment(page: Page, { pin = '1234', name = 'Confirm' } = {}): Promise<void> {
  await readOn(page, name);
  await press(page, name);
  const refusal = page.getByRole('dialog');
  await expect(button(page, '0').or(refusal).first()).toBeVisible();
  if (await refusal.isVisible()) throw new Error(`No payment, but: ${await refusal.innerText()}`);
  await enterPasscode(page, pin);
}

/** A payment can be refused after the PIN code, too: what says so stands in the failure beside the screens. */
export async function expectHome(page: Page): Promise<void> {
  const screens = async () => {
    const names = await stack(page);
    return names.length === 1 ? names : [...names, ...(await page.getByRole('dialog').allInnerTexts())];
  };
  await expect.poll(screens, { timeout: 30_000 }).toEqual(['Home']);
}

/** From home and back there, on the page "app". The node has taken the payment by then. */
export async function pay(page: Page, payment: Payment): Promise<void> {
  await composePayment(page, payment);
  await confirmPayment(page);
  await expectHome(page);
}

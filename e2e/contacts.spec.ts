/*
 * Drives the contacts, the address menu in the history and the spam filter as a user would, on a
 * local network. The tests go through the screens and check the route on top of the stack, as a
 * saved contact shows by the change of route. Where the screens offer no way, testHook opens a
 * route or plants data. The test with two phones also breaks the storage service and the page's
 * own storage, and its steps must keep their order, because each fault has to be in place before
 * the app runs into it.
 */
import type { Page } from '@playwright/test';
import { people, sampleWallets } from '../localnet/people';
import { solanaPeople } from '../localnet/solana/seed';
import { leaveFor, rememberWallets } from './support/device';
import { findRow, openHistory } from './support/history';
import { openHome } from './support/home';
import { expect, test } from './support/localnet';
import { button, press, stack } from './support/screen';
import { field } from './support/send';
import { close, openSettings, visibleText } from './support/settings';

// Without these rights the browser may refuse the page when the test reads the clipboard back.
test.use({ permissions: ['clipboard-read', 'clipboard-write'] });

const alice = people.alice.wallet.address;
const boris = people.boris.wallet.address;
/**
 * Polls, because the route changes some time after the press that causes it.
 */
const onTop = (page: Page, route: string) => expect.poll(async () => (await stack(page)).at(-1)).toBe(route);

/**
 * Leaves "Save" to the caller, so that a test can first look at the hints and correct the fields.
 */
async function fillNewContact(page: Page, name: string, address: string, note = ''): Promise<void> {
  await press(page, 'Add Contact');
  await field(page, 'Name (required)').fill(name);
  await field(page, 'Wallet address (required)').fill(address);
  await field(page, 'Notes').fill(note);
}

test('a contact is added, found, changed, paid and deleted', async ({ openPage }) => {
  // Triples the time limit for this long test.
  test.slow();
  const page = await openSettings(openPage);
  await press(page, 'Address format EQ');
  await press(page, 'Use new address');
  await press(page, 'Contacts');
  await expect(page.getByText('No contacts yet')).toBeVisible();
  // The form for wallets comes once the app knows that this is one.
  const ends = [true, false].map((bounceable) => alice.toString({ bounceable }).slice(-4));
  // The ending belongs to the checksum, which also covers the bounceable flag, so the two forms
  // end differently. Either is accepted, as the row may change its form while the test looks.
  await button(page, /^Unknown/)
    .filter({ hasText: new RegExp(ends.join('|')) })
    .click();
  await field(page, 'Name (required)').fill(' Anna');
  await field(page, 'Notes').fill('Sister');
  await press(page, 'Save');
  await expect(page.getByRole('heading', { name: 'Anna' })).toBeVisible();
  await close(page);

  // Once more, in the other form and without a note.
  await fillNewContact(page, 'Anna', ` ${alice.toString({ bounceable: false })}\n`);
  await press(page, 'Save');
  await onTop(page, 'Contact');
  // The spaces around the address and its other form make no second contact, and the empty note
  // has not replaced the old one.
  await expect(field(page, 'Notes')).toHaveValue('Sister');
  await close(page);
  // The name is too long and the address is in raw form. The address is complained of at once, the
  // name only on saving.
  await fillNewContact(page, 'B'.repeat(127), boris.toRawString());
  const address = field(page, 'Wallet address (required)');
  const hint = page.getByText('Invalid address');
  await expect(hint).toBeVisible();
  // 44 of the 48 characters are a start that may still become an address, so no hint yet. A whole
  // address of another chain does bring it back.
  await address.fill(boris.toString().slice(0, 44));
  await expect(hint).toHaveCount(0);
  await address.fill(solanaPeople.alice.address);
  await expect(hint).toBeVisible();
  await address.fill(boris.toString());
  await press(page, 'Save');
  await expect(page.getByText('Incorrect name')).toBeVisible();
  await press(page, 'OK');
  // The dialog must be gone before the form behind it is used again.
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await field(page, 'Name (required)').fill('Boris');
  await press(page, 'Save');
  await onTop(page, 'Contact');
  await close(page);

  await expect(button(page, /^Boris/)).toBeVisible();
  // Small letters find "Anna" too, and the row of Boris goes.
  await field(page, 'Name or wallet address').fill('ann');
  await expect(button(page, /^Boris/)).toHaveCount(0);
  await button(page, /^Anna UQ/).click();
  await press(page, 'Edit');
  // Nothing has been changed yet, so there is nothing to save.
  await expect(button(page, 'Save')).toBeDisabled();
  await field(page, 'Name').fill('Annie');
  await press(page, 'Save');
  await expect(page.getByRole('heading', { name: 'Annie' })).toBeVisible();
  await button(page, /^UQ/).click();
  await expect(page.getByText('Wallet address copied')).toBeVisible();
  // The copy has the form chosen in the settings at the start, although the contact was first
  // saved from a row of the list.
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(alice.toString({ bounceable: false }));
  await press(page, 'Send');
  await onTop(page, 'ContactAssets');
  await button(page, /^REZA /).click();
  await onTop(page, 'SimpleTransfer');
  await expect(visibleText(page, alice.toString({ bounceable: false }).slice(-4)).first()).toBeVisible();
  // The way back from the payment may have several screens, so it goes by the route and not by a
  // count.
  while ((await stack(page)).at(-1) !== 'Contact') await page.evaluate(() => testHook.back());

  await press(page, 'Edit');
  await press(page, 'Delete contact');
  await press(page, 'Yes');
  await onTop(page, 'Contacts');
  // The search for "ann" still holds, and with Annie gone nothing matches it, though Boris remains
  // a contact.
  await expect(page.getByText('Not found')).toBeVisible();
  await expect(button(page, /^Unknown/)).toHaveCount(0);

  // A stranger can be added, but there is nothing to delete.
  await page.evaluate((address) => testHook.open('Contact', { address }), alice.toString());
  await expect(field(page, 'Name')).toBeVisible();
  await expect(button(page, 'Delete contact')).toHaveCount(0);
});

test('an exchange and another wallet of the user are no strangers', async ({ page, openPage }) => {
  // Alice's address is remembered as the second wallet, so the list must call her "Wallet 2" and
  // not "Unknown".
  await rememberWallets(page, [`${sampleWallets.v5R1.wallet.address}`, `${alice}`]);
  await openPage('app');
  await page.evaluate(() => testHook.open('Contacts'));
  for (const name of [/^OKX/, /^Wallet 2/, /^Unknown/]) await expect(button(page, name).first()).toBeVisible();
});

test("a friend's row offers to save them, and not the contract that gave back what their tokens left over", async ({
  openPage,
}) => {
  const page = await openHome(openPage);
  await openHistory(page);
  const offered = async (row: RegExp) => {
    // Holding the button for 700 ms makes this a long press, which opens the menu instead of the
    // payment.
    await (await findRow(page, row)).click({ delay: 700 });
    await expect(button(page, 'Share address')).toBeVisible();
    // Reading the texts does not wait for them, hence the check just before. The pattern leaves
    // out "Cancel".
    const names = await button(page, /address/).allInnerTexts();
    await press(page, 'Cancel');
    return names;
  };
  expect(await offered(/^Received.*\+25\sREZA/)).toEqual([
    'Add address to contacts',
    'Share address',
    'Mark address as spam',
  ]);
  // These 0.079 REZA came from a contract, so the menu lacks the offer to save its address.
  expect(await offered(/\+0\.079\sREZA/)).toEqual(['Share address', 'Mark address as spam']);
});

test('a contact that the service missed reaches the other phone later', async ({ localnet, openPage, openOther }) => {
  const { control } = localnet;
  const page = await openSettings(openPage);
  // A million failures stand for a service that stays down until the fault is lifted near the end.
  await control.fault({ path: '/storage/write', times: 1e6, status: 503 });
  // At first it keeps silent, for good.
  await page.route('**/storage/write', () => {});
  await page.evaluate(() => {
    // The signal made here never aborts, so the request that gets no answer is not cut off by a
    // time limit. The reload below brings the real function back.
    AbortSignal.timeout = () => new AbortController().signal;
  });
  await press(page, 'Contacts');
  await fillNewContact(page, 'Anna', alice.toString());

  // What not even the device can keep is no success.
  await page.evaluate(() => {
    // Only writes that mention the address book fail; others go on to the original function. The
    // event puts that function back, as it is known only within this closure.
    const { setItem } = Storage.prototype;
    Storage.prototype.setItem = (name, text) => {
      if (`${name}${text}`.includes('addressbook-v1')) throw new DOMException('Full', 'QuotaExceededError');
      setItem.call(localStorage, name, text);
    };
    window.addEventListener('roomAgain', () => Object.assign(Storage.prototype, { setItem }));
  });
  await press(page, 'Save');
  await expect(page.getByText('Something unexpected happened')).toBeVisible();
  // The form is still there with its fields, so the second press on "Save" needs no new typing.
  await onTop(page, 'ContactNew');
  await page.evaluate(() => window.dispatchEvent(new Event('roomAgain')));
  // Sends the event straight to the button, so a message that still covers it does not hold the
  // test up.
  await button(page, 'Save').dispatchEvent('click');
  await expect(page.getByRole('heading', { name: 'Anna' })).toBeVisible();

  // The other phone has her address open when the book arrives.
  const other = await openSettings(openOther);
  await other.evaluate((address) => testHook.open('Contact', { address }), alice.toString());
  await expect(field(other, 'Name')).toHaveValue('');
  await page.unroute('**/storage/write');
  // The service never got the contact, so after the reload it can only come from what the device
  // kept.
  await page.reload();
  await control.fault({ path: '/storage/write', times: 0 });
  await expect(async () => {
    // Moves the page's clock on by five seconds per try, so that a delayed new attempt to write
    // comes due without real waiting.
    await page.clock.runFor(5000);
    await leaveFor(other, 0);
    await expect(other.getByRole('heading', { name: 'Anna' })).toBeVisible({ timeout: 1000 });
  }).toPass();
});

test('a picker hands over the address and stays, and a broken key opens nothing', async ({ openPage }) => {
  const page = await openSettings(openPage);
  const contacts = { 'no address': { name: 'Broken' }, [alice.toString()]: { name: 'Anna' } };
  await page.evaluate((contacts) => testHook.addContacts(contacts), contacts);
  // Not awaited here, for the promise is settled only by the choice made below.
  const picked = page.evaluate(
    () => new Promise((resolve) => testHook.open('Contacts', { callback: (address) => resolve(address.toString()) })),
  );
  await press(page, 'no address');
  await button(page, /^Anna/).click();
  // The press on the broken entry came first. Had it handed anything over, the promise would
  // already hold that instead of Anna's address.
  expect(await picked).toBe(alice.toString());
  expect(await stack(page)).toEqual(['Home', 'Contacts']);
  await expect(button(page, 'Add Contact')).toHaveCount(0);
});

test('the spam filter unblocks an address, and keeps the last minimum that it could read', async ({ openPage }) => {
  const page = await openSettings(openPage);
  await page.evaluate((address) => testHook.markAsSpam(address), boris.toString());
  await press(page, 'SPAM filter');
  await button(page, /^EQ.+ SPAM$/).click();
  await expect(page.getByText('Unblock address')).toBeVisible();
  await press(page, 'Yes');
  await expect(page.getByText('No blocked addresses')).toBeVisible();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(page.getByRole('dialog')).toHaveCount(0);

  const minimum = field(page, 'Min REZA amount');
  await expect(minimum).toHaveValue('0.05');
  await minimum.fill('1,5');
  // The comma alone is read as a decimal point, giving 1.5. The added point makes the text
  // unreadable, and the filter goes on with 1.5.
  await minimum.fill('1,5.');
  await expect(page.getByText('Invalid amount')).toBeVisible();
  await press(page, 'OK');
  await expect(visibleText(page, 'less than 1.5 will')).toBeVisible();
  await close(page);
  await press(page, 'SPAM filter');
  // Opened anew, the field shows the stored number with a point, not the text that was typed last.
  await expect(minimum).toHaveValue('1.5');
});

/*
 * Walks through connecting a simulated Ledger by Bluetooth and USB, up to an account that is
 * stored and opened. The control of the local network changes the device's state (range, lock,
 * open app) while the page is expected to follow, and pressOnLedger answers on the device itself.
 * Most tests start from openConnectScreen and end with addFirstAccount, so a disturbance counts as
 * overcome once an account can still be added. The last test checks a signature made through the
 * developer tools.
 */
import type { Page } from '@playwright/test';
import { concatBytes, fromBase64, fromHex } from '@/ton/bytes';
import { Cell } from '@/ton/cell/Cell';
import { verify } from '@/ton/keys/sign';
import { hardwareAccounts } from '../localnet/hardware/models';
import { samplePhrase } from '../localnet/sample';
import { choosePasscode, fillDevice, stored } from './support/device';
import { connectAgain, ledgerWindow, openLedgerHome, pressOnLedger } from './support/hardware';
import { expect, test } from './support/localnet';
import { button, eventually, press, stack } from './support/screen';
import { field } from './support/send';

test.describe.configure({ timeout: 120_000 });

/**
 * Matches by the shape of the row's name, which ends in REZA and an address shortened to six
 * characters, three dots and six more, so no balance or address has to be known.
 */
const accounts = (page: Page) => page.getByRole('button', { name: /REZA .{6}\.\.\..{6}$/ });
/**
 * Screens change some time after a press, so the stack is read again until it has exactly these
 * names in this order.
 */
const expectStack = (page: Page, ...names: string[]) => expect.poll(() => stack(page)).toEqual(names);

async function openConnectScreen(openPage: (name: string) => Promise<Page>): Promise<void> {
  // The wallet has to be on the device before the app opens, since the way to the connection
  // starts from its name.
  await fillDevice(openPage, { wallets: [{ phrase: samplePhrase }] });
  const page = await openPage('app');
  await press(page, 'Wallet 1');
  await press(page, 'Add wallet');
  await page.getByText('Connect Ledger', { exact: true }).click();
}

async function addFirstAccount(page: Page): Promise<void> {
  // Expects the account list on screen and the device ready. The approval must replace the
  // connecting screens, so that LedgerApp alone is left on the stack.
  await accounts(page).first().click();
  await pressOnLedger(page, 'Approve');
  await expectStack(page, 'LedgerApp');
  await expect(button(page, 'Ledger 1')).toBeVisible();
}

test('an account is added by Bluetooth once the device confirms it', async ({ localnet, openPage, page }) => {
  await openConnectScreen(openPage);
  // The scan error is set before the button is pressed and stays until it is set back to null,
  // after which the same button must work.
  await localnet.control.bluetooth({ scanError: 'LocationServicesDisabled' });
  await press(page, 'Connect Ledger via Bluetooth');
  await expect(page.getByRole('dialog', { name: 'Bluetooth error' })).toContainText('turn on location services');
  await press(page, 'OK');
  await localnet.control.bluetooth({ scanError: null });
  await press(page, 'Connect Ledger via Bluetooth');
  await expect(button(page, 'Nano X 5A1C')).toBeVisible();
  await press(page, 'Nano X 5A1C');
  await expect(accounts(page)).toHaveCount(10);
  await expectStack(page, 'Home', 'LedgerDeviceSelection', 'LedgerSelectAccount');

  // Going back lets go of the device, and finds it again.
  await press(page, 'Back');
  // The links are polled because the device is released some time after the screen has closed.
  await expect.poll(async () => (await localnet.control.device({})).links).toEqual([]);
  // Out of range, the device must vanish from the list during the new scan, so a row kept from the
  // earlier scan would be caught.
  await localnet.control.device({ inRange: false });
  await press(page, 'Scan again');
  await expect(button(page, 'Scan again')).toHaveAttribute('aria-busy', 'true');
  await expect(button(page, 'Nano X 5A1C')).toHaveCount(0);
  // The inner check gives up after half a second, which hands control back to eventually instead
  // of using up the whole waiting time in one try.
  await eventually(page, () => expect(page.getByText('No device found')).toBeVisible({ timeout: 500 }));
  await localnet.control.device({ inRange: true });
  await press(page, 'Nano X 5A1C');
  await expect(page.getByRole('heading', { name: 'Ledger Nano X' })).toBeVisible();
  await expect(accounts(page)).toHaveCount(10);
  await expect(accounts(page).first()).toContainText('25 REZA');

  await accounts(page).first().click();
  await expect(page.getByText('Verify on Ledger')).toBeVisible();
  await expect(ledgerWindow(page)).toContainText('UQDWey_F');
  await pressOnLedger(page, 'Reject');
  await expect(accounts(page)).toHaveCount(10);
  // A rejection on the device must leave nothing stored, and the list stays usable for the
  // approval that follows.
  expect(await stored(page, 'ledgerWalletsKey')).toBeNull();

  await addFirstAccount(page);
  await expect(page.getByRole('tab')).toHaveCount(3);
  // Adding the account keeps the one connection open, so the list below can be opened again
  // without choosing a device.
  expect((await localnet.control.device({})).links).toHaveLength(1);
  await page.evaluate(() => testHook.open('LedgerSelectAccount'));
  // Of the ten accounts offered before, the one just added is left out, which leaves nine.
  await expect(accounts(page)).toHaveCount(9);
});

test('a full phone says that it does not keep an account', async ({ openPage, page }) => {
  await openConnectScreen(openPage);
  await press(page, 'Connect Ledger via USB');
  await expect(accounts(page)).toHaveCount(10);
  // Replaced once the list is there, so that the steps before could still store their data. From
  // here on each write through setItem throws the error a browser gives for a full storage.
  await page.evaluate(() => {
    Storage.prototype.setItem = () => {
      throw new DOMException('The quota has been exceeded', 'QuotaExceededError');
    };
  });
  await accounts(page).first().click();
  await pressOnLedger(page, 'Approve');
  await expect(page.getByText('Unfortunately we are unable to save data.')).toBeVisible();
});

test('the accounts come by themselves after a lock or a closed app', async ({ localnet, openPage, page }) => {
  // Locked before the connection starts, so the first thing the screen can ask for is the
  // unlocking.
  await localnet.control.device({ locked: true });
  await openConnectScreen(openPage);
  await press(page, 'Connect Ledger via USB');
  await expect(page.getByText('Unlock your Ledger')).toBeVisible();
  // Unlocking and closing the app go in one change, so the page passes straight from one hint to
  // the other without a moment in which the accounts could load.
  await localnet.control.device({ locked: false, appOpen: false });
  await expect(page.getByText('Open the TON app on your Ledger')).toBeVisible();
  await localnet.control.device({ appOpen: true });
  await expect(accounts(page)).toHaveCount(10);

  await accounts(page).first().click();
  await expect(ledgerWindow(page)).toBeVisible();
  // This time the lock comes while the device waits for a confirmation. That request is lost: the
  // list returns after the unlocking, and the account has to be chosen anew.
  await localnet.control.device({ locked: true });
  await expect(page.getByText('Unlock your Ledger')).toBeVisible();
  await localnet.control.device({ locked: false });
  await expect(accounts(page)).toHaveCount(10);
  await addFirstAccount(page);
});

test('a device that goes out of reach is searched for again', async ({ localnet, openPage, page }) => {
  await openConnectScreen(openPage);
  await press(page, 'Connect Ledger via Bluetooth');
  await press(page, 'Nano X 5A1C');
  await accounts(page).first().click();
  await expect(ledgerWindow(page)).toBeVisible();
  await localnet.control.device({ inRange: false });
  await eventually(page, () =>
    expect(page.getByRole('dialog', { name: 'No device found' })).toBeVisible({ timeout: 500 }),
  );
  await press(page, 'OK');
  // Closing the message also takes away the account list, whose device is gone, and leads back to
  // the choice of devices.
  await expectStack(page, 'Home', 'LedgerDeviceSelection');
  await localnet.control.device({ inRange: true });
  await press(page, 'Nano X 5A1C');
  await addFirstAccount(page);
  // No message about the lost device may turn up late over the account that was added after all.
  await expect(page.getByRole('dialog')).toHaveCount(0);
});

test('someone without a wallet gets one first, and then connects', async ({ openPage }) => {
  // No fillDevice comes first, so the app starts without a wallet.
  const page = await openPage('app');
  await press(page, 'I already have one');
  await press(page, 'Connect Ledger');
  await expect(page.getByRole('heading', { name: 'Security Setup' })).toBeVisible();
  await press(page, 'Get wallet and setup the app');
  await page.getByRole('checkbox').click();
  await press(page, 'Continue');
  await press(page, 'OK, I saved it');
  await choosePasscode(page, '1234');
  await press(page, 'Later');
  await press(page, 'Setup later');
  // After the detour through a new wallet, the choice of connection appears without Ledger being
  // picked a second time.
  await press(page, 'Connect Ledger via USB');
  await expect(accounts(page)).toHaveCount(10);
  await addFirstAccount(page);
});

test('the developer tools have data signed', async ({ openPage }) => {
  const page = await openLedgerHome(openPage);
  await page.evaluate(() => testHook.open('DeveloperTools'));
  await press(page, 'Open LedgerSignData');
  await press(page, 'Connect ledger');
  await connectAgain(page);
  // The space and the line break imitate pasted text. The request further down succeeds with this
  // same input, so they must not get in its way.
  await field(page, 'Base64 data Cell').fill(` ${Cell.EMPTY.toBase64()}\n`);
  // A domain in Cyrillic letters is refused with an error, and the form must then take a corrected
  // one.
  await field(page, 'Domain').fill('тест.ton');
  await press(page, 'Request');
  await expect(page.getByRole('dialog', { name: 'Error' })).toBeVisible();
  await press(page, 'OK');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await field(page, 'Domain').click();
  await field(page, 'Domain').fill('test.ton');
  await press(page, 'Request');
  await expect(ledgerWindow(page)).toContainText('test.ton');
  await pressOnLedger(page, 'Approve');

  // The button's text has its label on the first line and the value on the second, so index 1 is
  // the value.
  const shown = async (label: string) => (await button(page, new RegExp(`^${label} `)).innerText()).split('\n')[1]!;
  const time = BigInt(await shown('Timestamp')).toString(16);
  // Rebuilds the signed bytes: four fixed ones, the timestamp as eight and the cell's hash as 32,
  // together 44. The padding keeps the time at its full width, so 1700000000, in hex 6553f100,
  // becomes 000000006553f100.
  const signed = concatBytes(fromHex(`54b58535${time.padStart(16, '0')}`), Cell.fromBase64(await shown('Cell')).hash());
  // Checked against the first hardware account's key, so a signature by the software wallet would
  // fail.
  expect(verify(signed, fromBase64(await shown('Signature')), hardwareAccounts.first.keys.publicKey)).toBe(true);
});

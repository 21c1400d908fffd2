/*
 * Drives the wallet in Chromium through showing, sharing and scanning payment codes. Codes are
 * checked by content: a screenshot or a saved picture is decoded, and the text is compared with
 * the expected link. For scanning, `holdUp` writes a picture into the file that plays the camera,
 * and only then does a test press Scan. A plain picture without a code goes in before each test.
 * The payment between two phones is checked on the localnet's chain, not just on the screen.
 */
import { mkdir, readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import sharp from 'sharp';
import { ownHost } from '@/core/links/linkForms';
import { toNano } from '@/ton/coins';
import { WalletVersions } from '@/ton/wallets/versions';
import { withFirmHyphens } from '@/ui/addresses/ellipsiseAddress';
import { people, sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { solanaPeople } from '../localnet/solana/seed';
import { dollarMaster } from '../localnet/ton/genesis';
import { root } from '../scripts/run';
import { drawCode, readCode } from '../src/testing/codes';
import { received } from '../src/testing/onChain';
import { type Device, fillDevice } from './support/device';
import { openLedgerHome } from './support/hardware';
import { test as base, expect } from './support/localnet';
import { button, press, stack } from './support/screen';
import { confirmPayment, expectHome, field, fillPayment, recipientField } from './support/send';

/** What Chromium's camera shows. It reads the file at each opening. */
const cameraFile = join(root, 'dist/camera', `${process.env.TEST_PARALLEL_INDEX}.mjpeg`);

/**
 * Launch options belong to the worker, so the workers that run side by side each need a camera
 * file of their own, hence the parallel index in its path. Arguments that were configured before
 * are kept.
 */
const test = base.extend({
  launchOptions: [
    ({ launchOptions }, use) => {
      const camera = ['--use-fake-device-for-media-stream', `--use-file-for-fake-video-capture=${cameraFile}`];
      return use({ ...launchOptions, args: [...(launchOptions.args ?? []), ...camera] });
    },
    { scope: 'worker' },
  ],
});

const me = sampleWallets.v5R1.wallet.address;
const second = sampleWallets.v4R2.wallet.address;
const alice = people.alice.wallet.address.toString({ bounceable: false });
const transferTo = (address: string, isTestnet = false) => `https://${ownHost({ isTestnet })}/transfer/${address}`;
/**
 * Only a recipe: the picture is encoded at each `toBuffer()`.
 */
const blank = sharp({ create: { width: 640, height: 480, channels: 3, background: '#8A7' } }).jpeg();

test.describe.configure({ timeout: 150_000 });
// The file outlives a test, so without this the scanner could open on the code that the previous
// test held up.
test.beforeEach(async () => {
  await holdUp(await blank.toBuffer());
});

/**
 * `device` is spread last, so its `wallets` replace the default list instead of adding to it.
 */
async function openHome(openPage: (name: string) => Promise<Page>, device?: Device) {
  await fillDevice(openPage, { wallets: [{ phrase: samplePhrase }], ...device });
  const page = await openPage('app');
  await expect(button(page, 'Receive')).toBeVisible();
  return page;
}

async function openReceive(page: Page) {
  await press(page, 'Receive');
  await button(page, /^REZA /).click();
}

/**
 * Text that is in the page but hidden doesn't count, so `toHaveCount(0)` means "not to be seen".
 */
const shown = (page: Page, text: string | RegExp) => page.getByText(text).filter({ visible: true });
/**
 * Gives an expectation that still needs a matcher and an `await`. Each try takes a new screenshot
 * and decodes it, which lets a code that is still being drawn pass later.
 */
const codeOn = (page: Page) => expect.poll(async () => readCode(await page.screenshot()), { timeout: 30_000 });

/**
 * `contain` adds bars instead of cropping, so a code stays whole. The blank picture of 640×480
 * grows by 1.125 to 720×540 and gets bars of 210 above and below.
 */
async function holdUp(picture: Buffer) {
  await mkdir(join(cameraFile, '..'), { recursive: true });
  await writeFile(cameraFile, await sharp(picture).resize(720, 960, { fit: 'contain' }).jpeg().toBuffer());
}

/** Grants the camera. Gives a way to count the tracks that are still on. */
async function allowCamera(page: Page) {
  await page.context().grantPermissions(['camera']);
  // Wraps `getUserMedia` in the page, so it must run before the scanner opens: streams opened
  // earlier aren't counted, and a reload drops the wrapper. The handle keeps the array in the
  // page, where the tracks' `readyState` stays current.
  const tracks = await page.evaluateHandle(() => {
    const tracks: MediaStreamTrack[] = [];
    const open = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices);
    navigator.mediaDevices.getUserMedia = async (wishes) => {
      const stream = await open(wishes);
      tracks.push(...stream.getTracks());
      return stream;
    };
    return tracks;
  });
  return () => tracks.evaluate((all) => all.filter(({ readyState }) => readyState === 'live').length);
}

/**
 * The wait for the chooser starts before the press, or the event could be missed. Name and type
 * claim a PNG whatever the bytes are; callers also pass a JPEG and plain text.
 */
async function pickFromGallery(page: Page, buffer: Buffer) {
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), press(page, 'Choose a picture')]);
  await chooser.setFiles({ name: 'picture.png', mimeType: 'image/png', buffer });
}

test('nobody is asked for an imitation of the dollar jetton', async ({ openPage }) => {
  const page = await openHome(openPage);
  await press(page, 'Receive');
  await press(page, 'Other tokens');
  // Shows that the list has loaded. Without it the count of zero below would also pass on an empty
  // list.
  await expect(button(page, /^Coffee Club/)).toBeVisible();
  await expect(button(page, /Tether|USD₮/).filter({ visible: true })).toHaveCount(0);
});

test('the code is the link of the shown address, for the coin and for tokens', async ({ openPage, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  const page = await openHome(openPage);
  const address = me.toString();
  await openReceive(page);
  await codeOn(page).toBe(transferTo(address));
  await page.getByRole('button', { name: address }).click();
  await expect(shown(page, 'Wallet address copied')).toBeVisible();
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(address);

  await press(page, 'Back');
  await button(page, /^USDT/).click();
  await codeOn(page).toBe(`${transferTo(address)}?jetton=${dollarMaster.mainnet}`);

  await press(page, 'Back');
  await press(page, 'Other tokens');
  await press(page, 'Coffee Club');
  await expect(page.getByRole('heading', { name: 'Receive Coffee Club' })).toBeVisible();
  // The lookahead rules out the dollar's master, so the code must name another jetton. `EQ` and 46
  // more characters make the 48 of a full address, and `$` lets no further parameter follow.
  await codeOn(page).toMatch(new RegExp(`${address}\\?jetton=(?!${dollarMaster.mainnet})EQ.{46}$`));
  // The other tokens unfold within ReceiveAssets: the stack has no screen of their own.
  expect(await stack(page)).toEqual(['Home', 'ReceiveAssets', 'Receive']);
  await press(page, 'Close');
  await expectHome(page);
});

test('on testnet host and address are the test ones; Solana has its own link', async ({ openPage }) => {
  const page = await openHome(openPage, {
    isTestnet: true,
    wallets: [{ phrase: samplePhrase, version: WalletVersions.v4R2 }],
  });
  // The test-only flag is part of the encoded address, so this text differs from the mainnet form
  // of the same wallet.
  const address = second.toString({ testOnly: true });
  await openReceive(page);
  await expect(shown(page, withFirmHyphens(address))).toBeVisible();
  await codeOn(page).toBe(transferTo(address, true));

  const addr = 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v';
  // The screen takes its address from the parameters, so the device needs no wallet that owns it.
  await page.evaluate((addr) => testHook.open('SolanaReceive', { addr }), addr);
  await expect(page.getByRole('heading', { name: 'Receive SOL' })).toBeVisible();
  await codeOn(page).toBe(`solana:${addr}`);
});

test('a second phone reads the shared picture and pays', async ({ localnet, openPage, openOther }) => {
  const page = await openHome(openPage, { wallets: [{ phrase: samplePhrase, version: WalletVersions.v4R2 }] });
  const link = transferTo(second.toString());
  await openReceive(page);
  await codeOn(page).toBe(link);
  await press(page, 'Share details');
  await expect(page.getByRole('dialog').getByText(link)).toBeVisible();
  await press(page, 'Cancel');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  // Cancelling is a choice of the user and must not be reported as a failure.
  await expect(shown(page, /Failed/)).toHaveCount(0);

  await press(page, 'Share details');
  const [download] = await Promise.all([page.waitForEvent('download'), press(page, 'Save')]);
  const picture = await readFile(await download.path());
  expect((await sharp(picture).metadata()).height).toBe(440);
  expect(await readCode(picture)).toBe(link);

  const payer = await openHome(openOther);
  const camerasOn = await allowCamera(payer);
  await press(payer, 'Scan');
  await pickFromGallery(payer, await blank.toBuffer());
  // The reading is over once the button is no longer busy. Only then does the missing dialog show
  // that a picture without a code is passed over quietly, with the camera still on.
  await expect(button(payer, 'Choose a picture')).not.toHaveAttribute('aria-busy');
  await expect(payer.getByRole('dialog')).toHaveCount(0);
  await expect.poll(camerasOn).toBe(1);
  await pickFromGallery(payer, picture);
  await expect.poll(() => stack(payer)).toEqual(['Home', 'SimpleTransfer']);
  await press(payer, 'Close');

  await holdUp(await page.screenshot());
  await press(payer, 'Scan');
  // No recipient is given here: it has to come from the scanned code.
  await fillPayment(payer, { amount: '1', comment: 'Scanned' });
  expect(await stack(payer)).toEqual(['Home', 'SimpleTransfer']);
  expect(await camerasOn()).toBe(0);
  await press(payer, 'Continue');
  await confirmPayment(payer);
  await expectHome(payer);
  // The whole list is compared, so a second payment with this comment would fail the test too.
  await expect.poll(() => received(localnet, second, 'Scanned')).toEqual([toNano('1')]);
});

test('the scanner asks for the camera, and has it on only while it is in sight', async ({ openPage }) => {
  const page = await openHome(openPage);
  await press(page, 'Scan');
  await expect(shown(page, 'Allow camera access to scan QR codes')).toBeVisible();
  await press(page, 'Close');
  await expectHome(page);

  const camerasOn = await allowCamera(page);
  await press(page, 'Scan');
  // These bytes are no picture at all, which is reported, unlike the blank picture that merely
  // holds no code.
  await pickFromGallery(page, Buffer.from('No picture'));
  await expect(shown(page, 'Failed to read QR code from image')).toBeVisible();
  await press(page, 'OK');
  // A screen on top of the scanner must end its track. Going back opens a new stream, so the count
  // returns to 1 although the array then holds more tracks.
  await page.evaluate(() => testHook.open('Currency'));
  await expect.poll(camerasOn).toBe(0);
  await page.evaluate(() => testHook.back());
  await expect.poll(camerasOn).toBe(1);
  await press(page, 'Close');
  await expectHome(page);
  await expect.poll(camerasOn).toBe(0);
});

test('a bare Solana address can be paid, and a code that the app has no use for says so', async ({
  openPage,
  openOther,
}) => {
  const solanaAlice = solanaPeople.alice.address;
  const scan = async (page: Page, text: string) => {
    await holdUp(await drawCode(text));
    await press(page, 'Scan');
  };
  // Waits until the refusal has gone by itself. Otherwise the next call, which looks for the same
  // words, could be satisfied by the old message.
  const expectRefused = async (page: Page, text: string) => {
    await scan(page, text);
    const refusal = shown(page, 'There is nothing in this code that Quillon can open');
    await expect(refusal).toBeVisible();
    await expect(refusal).toHaveCount(0);
  };

  const page = await openHome(openPage);
  await allowCamera(page);
  await expectRefused(page, 'hello world');
  await expectRefused(page, 'solana:nobody');
  await scan(page, solanaAlice);
  await expect(recipientField(page)).toHaveValue(solanaAlice);

  const hardware = await openLedgerHome(openOther);
  await allowCamera(hardware);
  await expectRefused(hardware, 'hello world');
  // The address that the first phone accepts is refused here, both from home and from the send
  // screen, where the recipient stays empty. With the `solana:` scheme the answer is more exact:
  // it names the Ledger.
  await expectRefused(hardware, solanaAlice);
  await press(hardware, 'Send');
  await expectRefused(hardware, solanaAlice);
  await expect(recipientField(hardware)).toHaveValue('');
  await scan(hardware, `solana:${solanaAlice}`);
  await expect(shown(hardware, "Ledger can't send this asset")).toBeVisible();
});

test('a scan on the send screen keeps what was typed', async ({ openPage }) => {
  const page = await openHome(openPage);
  await allowCamera(page);
  await press(page, 'Send');
  await fillPayment(page, { to: second.toString(), amount: '1,5', comment: 'Lunch' });
  // Opens the recipient row for editing and empties it, so that a recipient seen afterwards can
  // only stem from the scan.
  const scan = async (text: string) => {
    await holdUp(await drawCode(text));
    await button(page, /^Recipient/).click();
    await recipientField(page).clear();
    await press(page, 'Scan');
  };
  // The comma typed in `1,5` reads back as a point. The stack shows that the scan returned to the
  // same send screen and didn't open another.
  const expectTyped = async () => {
    await expect(field(page, 'Amount')).toHaveValue('1.5');
    await expect(field(page, 'Message (optional)')).toHaveValue('Lunch');
    expect(await stack(page)).toEqual(['Home', 'SimpleTransfer']);
  };

  // The line break at the end of the code must not spoil the address.
  await scan(`${alice}\n`);
  await expect(button(page, new RegExp(`^Recipient.*${alice.slice(-4)}`))).toBeVisible();
  await expectTyped();

  await scan(`${transferTo(alice)}?jetton=${dollarMaster.mainnet}`);
  await expect(button(page, /^USDT/)).toBeVisible();
  await expectTyped();

  // A bare address names no token, so USDT from the previous code stays chosen.
  await scan(alice);
  await expect(button(page, /^USDT/)).toBeVisible();
  await expectTyped();

  const solanaAlice = solanaPeople.alice.address;
  await scan(`solana:${solanaAlice}`);
  await expect(recipientField(page)).toHaveValue(solanaAlice);
  await press(page, 'Save');

  // The same address with an amount is a request rather than a recipient, and is turned away here.
  // The scan helper had emptied the field, so Alice is filled in by hand.
  await scan(`solana:${solanaAlice}?amount=1`);
  await expect(shown(page, "To open this code, scan it on Quillon's home page")).toBeVisible();
  await recipientField(page).fill(alice);
  await press(page, 'Save');

  // `exp=1` is one second after the Unix epoch, long past. The refused request must not bring in
  // its 7 either: `expectTyped` still finds 1.5.
  await scan(`${transferTo(alice)}?amount=7&exp=1`);
  await expect(shown(page, 'Request expired')).toBeVisible();
  await recipientField(page).fill(alice);
  await press(page, 'Save');
  await expectTyped();

  // A link with `bin` leaves the form: Transfer takes the place of SimpleTransfer in the stack.
  await scan(`${transferTo(alice)}?amount=7&bin=te6ccgEBAQEABgAACAAAAAE`);
  await expect.poll(() => stack(page)).toEqual(['Home', 'Transfer']);
});

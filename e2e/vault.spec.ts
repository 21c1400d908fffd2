/*
 * Checks what the app leaves in browser storage and how it gets at the wallet's keys when the
 * device's biometrics fail. `readBrowser` flattens the storage into one text, which the first two
 * tests search for secrets and for traces of the user. The other two go through `askForKeys`, give
 * the device's answer with `answerDevice`, and then follow the way out: the PIN where there is
 * one, or giving up the wallet where there is none.
 */
import type { Page } from '@playwright/test';
import { answerDevice, enterPasscode, enterWrongPasscode, fillDevice, stored } from './support/device';
import { phrase } from './support/phrase';
import { press, stack } from './support/screen';
import { expect, test } from './support/test';

/** All that the browser keeps for the app, as a person with its tools could read it. */
const readBrowser = (page: Page) =>
  page.evaluate(async () => {
    const texts = [...Object.entries(localStorage), ...Object.entries(sessionStorage)].map((item) => item.join('='));
    texts.push(document.cookie, ...(await caches.keys()));
    const answer = <Value>(request: IDBRequest<Value>) =>
      new Promise<Value>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
      });
    // Calls itself on exported key bytes and on the values of objects and arrays, so a secret
    // nested in a record still ends up in the text.
    const readable = async (value: unknown): Promise<string> => {
      if (value instanceof CryptoKey) {
        // `exportKey` rejects for a key that was made non-extractable; the null then becomes a
        // fixed phrase that a test can look for.
        const bytes = await crypto.subtle.exportKey('raw', value).catch(() => null);
        return bytes ? readable(bytes) : 'a key that gives no bytes';
      }
      if (value instanceof ArrayBuffer || ArrayBuffer.isView(value)) {
        // A view is read through its whole buffer, so bytes outside the view's own range are
        // searched too.
        const bytes = value instanceof ArrayBuffer ? new Uint8Array(value) : new Uint8Array(value.buffer);
        const text = String.fromCharCode(...bytes);
        // The same bytes go in as Latin-1 text, base64 and hex, the forms in which the secrets are
        // searched for. Bytes 1 and 255 end in `Af8= 01ff`.
        return `${text} ${btoa(text)} ${Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')}`;
      }
      if (typeof value === 'object' && value) return (await Promise.all(Object.values(value).map(readable))).join(' ');
      return String(value);
    };
    for (const { name } of await indexedDB.databases()) {
      const database = await answer(indexedDB.open(name!));
      for (const table of database.objectStoreNames) {
        const rows = database.transaction(table).objectStore(table);
        // Both requests are made before the first await, while the transaction is still active.
        // Both results come in key order, so one index pairs a key with its value.
        const [keys, values] = await Promise.all([answer(rows.getAllKeys()), answer(rows.getAll())]);
        for (const [index, value] of values.entries()) {
          texts.push(`${name}/${table}/${keys[index]}=${await readable(value)}`);
        }
      }
      // An open connection would hold up a later deletion or upgrade of the database by the app.
      database.close();
    }
    return texts.join('\n');
  });

test('the browser holds no secret in the clear', async ({ openPage }) => {
  const { applicationKey } = await fillDevice(openPage, { biometrics: true });
  const page = await openPage('app');
  await expect(page.getByText('Wallet 1')).toBeVisible();
  await page.clock.runFor(2000);

  const held = await readBrowser(page);
  // Proves that the reader reached a stored key; without it, the checks below would also pass on
  // an empty browser.
  expect(held).toContain('a key that gives no bytes');
  // The last base64 character and the padding are cut off, since they change when more bytes
  // follow the secret: `Af8=` is searched for as `Af`.
  const secrets = [Buffer.from(applicationKey, 'base64'), Buffer.from(phrase)].flatMap((bytes) => [
    bytes.toString('latin1'),
    bytes.toString('hex'),
    bytes.toString('base64').replace(/.?=*$/, ''),
  ]);
  // Two neighbouring words catch a phrase that was stored in part.
  for (const secret of [...secrets, 'hospital stove']) expect(held).not.toContain(secret);
});

test('a full reset leaves nothing of the user, and starts at the welcome screen', async ({ openPage }) => {
  await fillDevice(openPage, { biometrics: true, lock: true });
  const page = await openPage('app');
  await page.clock.runFor(1000);
  await answerDevice(page, 'Cancel');
  await page.getByRole('button', { name: 'OK' }).click();
  const address = 'EQDSLOFVamNZzdy4LulclcCBEFkRReZ7WscBCLAw3Pg53kAk';
  // The address has to be there before the reset, or its absence afterwards would prove nothing.
  expect(await readBrowser(page)).toContain(address);

  for (let attempt = 0; attempt < 5; attempt++) await enterWrongPasscode(page);
  await page.getByRole('button', { name: 'Log out and reset PIN code' }).click();
  await page.getByRole('button', { name: 'Log Out and Delete all data' }).click();
  await expect.poll(() => stack(page)).toEqual(['Welcome']);

  // Gives timers that are due within two seconds their chance to write something back before the
  // storage is read.
  await page.clock.runFor(2000);
  const held = await readBrowser(page);
  for (const trace of [address, 'device/vault/', 'ton-storage', 'backup_']) expect(held).not.toContain(trace);
  // A fresh start has only the storage to go by, so this shows that the welcome screen doesn't
  // come from memory alone.
  await page.reload();
  await expect.poll(() => stack(page)).toEqual(['Welcome']);
});

/** Opens a screen that needs the wallet's keys, and asks for them. */
async function askForKeys(page: Page): Promise<void> {
  await expect(page.getByText('Wallet 1')).toBeVisible();
  // The callback is made inside the page, because `evaluate` can't pass a function as an argument.
  await page.evaluate(() => testHook.open('MandatoryAuthSetup', { callback() {} }));
  await page.getByRole('checkbox').click();
  await press(page, 'Enable');
}

test('whatever the device answers, the PIN still opens the wallet', async ({ openPage }, info) => {
  await fillDevice(openPage);
  const page = await openPage('app');
  const pad = page.getByText('Enter your PIN code');
  // Turns biometrics on with the PIN and ends at Home. It runs before the loop, and again after
  // `Key is missing`, so that the last round has biometrics to ask for.
  const guard = async () => {
    await page.evaluate(() => testHook.open('BiometricsSetup'));
    await press(page, 'Enable biometrics');
    await enterPasscode(page, '1234');
    await answerDevice(page, 'Confirm');
    await expect.poll(() => stack(page)).toEqual(['Home']);
  };

  await expect(page.getByText('Wallet 1')).toBeVisible();
  await guard();
  // Each row holds the device's answer, then the title and button of the notice that follows.
  // `Cancel` has no notice: the PIN pad comes up directly.
  for (const [answer, title, button] of [
    ['Cancel'],
    ['Too many tries', 'Biometrics cooldown', 'OK'],
    ['Key is missing', 'New biometrics detected', 'Continue with Passcode'],
    ['Biometrics changed', 'New biometrics detected', 'Continue with Passcode'],
  ] as const) {
    await askForKeys(page);
    await answerDevice(page, answer);
    if (title) {
      await expect(page.getByText(title)).toBeVisible();
      await page.clock.runFor(500);
      await page.screenshot({ path: info.outputPath(`${answer}.png`) });
      await press(page, button);
    }
    await expect(pad).toBeVisible();
    // The last pad gets its code.
    if (answer === 'Biometrics changed') break;
    // Closes the pad and then leaves the screen beneath it, as `askForKeys` starts by looking for
    // the wallet at Home.
    await press(page, 'Close');
    await press(page, 'Back');
    if (answer === 'Key is missing') await guard();
  }
  await enterPasscode(page, '1234');
  await expect.poll(() => stack(page)).toEqual(['Home']);
});

test('a key that is gone for good can be given up, and a tired sensor never asks for that', async ({ openPage }) => {
  await fillDevice(openPage, { biometrics: true, passcode: null });
  const page = await openPage('app');
  // The flag is read from storage, so it is set first and the page loaded again with it in place.
  await page.evaluate(() => localStorage.setItem('quillon/default/passcode-setup-shown', 'true'));
  await page.reload();
  await askForKeys(page);
  await answerDevice(page, 'Too many tries');
  await expect(page.getByText('Biometrics cooldown')).toBeVisible();
  await press(page, 'OK');

  await press(page, 'Enable');
  await answerDevice(page, 'Key is missing');
  const loss = page.getByText('Biometrics corrupted and no PIN code set');
  await expect(loss).toBeVisible();
  const accounts = () => stored(page, 'app_state');
  // The stored accounts are compared as a whole: cancelling must leave them exactly as they were,
  // and restoring must change them.
  const before = await accounts();
  await press(page, 'Cancel');
  await expect(loss).toHaveCount(0);
  expect(await accounts()).toBe(before);

  // The device gives no new answer this time; `Restore` is pressed on the notice that comes back.
  await press(page, 'Enable');
  await press(page, 'Restore');
  await expect.poll(() => stack(page)).toEqual(['Welcome']);
  expect(await accounts()).not.toBe(before);
});

import type { Page } from '@playwright/test';
import { answerDevice, enterPasscode, fillDevice, phrase } from './device';
import { expect, test } from './test';

/** All that local storage and IndexedDB hold, as a person with the browser's tools could read it. */
const readBrowser = (page: Page) =>
  page.evaluate(async () => {
    const texts = Object.entries(localStorage).map(([key, value]) => `${key}=${value}`);
    const answer = <Value>(request: IDBRequest<Value>) =>
      new Promise<Value>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
      });
    const readable = async (value: unknown): Promise<string> => {
      if (value instanceof CryptoKey) {
        const bytes = await crypto.subtle.exportKey('raw', value).catch(() => null);
        return bytes ? readable(bytes) : 'a key that gives no bytes';
      }
      if (value instanceof ArrayBuffer || ArrayBuffer.isView(value)) {
        const bytes = value instanceof ArrayBuffer ? new Uint8Array(value) : new Uint8Array(value.buffer);
        const text = String.fromCharCode(...bytes);
        return `${text} ${btoa(text)} ${Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')}`;
      }
      if (typeof value === 'object' && value) return (await Promise.all(Object.values(value).map(readable))).join(' ');
      return String(value);
    };
    for (const { name } of await indexedDB.databases()) {
      const database = await answer(indexedDB.open(name!));
      for (const table of database.objectStoreNames) {
        const rows = database.transaction(table).objectStore(table);
        const [keys, values] = await Promise.all([answer(rows.getAllKeys()), answer(rows.getAll())]);
        for (const [index, value] of values.entries()) {
          texts.push(`${name}/${table}/${keys[index]}=${await readable(value)}`);
        }
      }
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
  expect(held).toContain('a key that gives no bytes');
  const secrets = [Buffer.from(applicationKey, 'base64'), Buffer.from(phrase)].flatMap((bytes) => [
    bytes.toString('latin1'),
    bytes.toString('hex'),
    bytes.toString('base64').replace(/.?=*$/, ''),
  ]);
  for (const secret of [...secrets, 'hospital stove']) expect(held).not.toContain(secret);
});

test('a full reset leaves nothing of the user, and starts at the welcome screen', async ({ openPage }) => {
  await fillDevice(openPage, { biometrics: true, lock: true });
  const page = await openPage('app');
  await page.clock.runFor(1000);
  await answerDevice(page, 'Cancel');
  await page.getByRole('button', { name: 'OK' }).click();
  const address = 'EQDSLOFVamNZzdy4LulclcCBEFkRReZ7WscBCLAw3Pg53kAk';
  expect(await readBrowser(page)).toContain(address);

  for (let attempt = 0; attempt < 5; attempt++) {
    await enterPasscode(page, '4321');
    await expect(page.getByText('Incorrect PIN code')).toBeVisible();
    await page.clock.runFor(1500);
  }
  await page.getByRole('button', { name: 'Log out and reset PIN code' }).click();
  await page.getByRole('button', { name: 'Log Out and Delete all data' }).click();
  const stack = () => page.evaluate(() => testHook.stack());
  await expect.poll(stack).toEqual(['Welcome']);

  await page.clock.runFor(2000);
  const held = await readBrowser(page);
  for (const trace of [address, 'device/vault/', 'ton-storage', 'backup_']) expect(held).not.toContain(trace);
  await page.reload();
  await expect.poll(stack).toEqual(['Welcome']);
});

import { expect, type Page } from '@playwright/test';
import type { WalletVersions } from '@/ton/wallets/versions';
import { rememberedWallets } from '../../src/testing/rememberedWallets';
import { phrase } from './phrase';

/** What a device holds that has been in use for a while. */
export interface Device {
  /** The first is selected. Each is a V5R1 wallet unless it says otherwise. */
  wallets?: readonly { phrase: string; version?: WalletVersions }[];
  /** Null for a device that only its own vault opens. */
  passcode?: string | null;
  biometrics?: boolean;
  /** The key lies where earlier releases for Android kept it. */
  oldKeyStore?: boolean;
  /** Whether the app asks who is there. It has just been unlocked. */
  lock?: boolean;
  isBackedUp?: boolean;
  isTestnet?: boolean;
  /** Ids of closed banners. Without word they are `walletBanners`, so that home begins with its sections. */
  hiddenBanners?: readonly string[] | null;
}

export interface FilledDevice {
  /** In Base64. */
  applicationKey: string;
}

/**
 * Fills the browser with wallets, sealed as the app seals them: call it before `openPage('app')`, which then starts on
 * that device. Without further word it has one wallet behind the passcode 1234.
 */
export async function fillDevice(
  openPage: (name: string) => Promise<Page>,
  device: Device = {},
): Promise<FilledDevice> {
  const page = await openPage('device');
  const filled = page.evaluate((device) => globalThis.fillDevice(device), {
    wallets: [{ phrase }],
    passcode: '1234',
    biometrics: false,
    oldKeyStore: false,
    lock: false,
    isBackedUp: true,
    isTestnet: false,
    hiddenBanners: null,
    ...device,
  });
  if (device.biometrics) await answerDevice(page, 'Confirm');
  return filled;
}

/**
 * The quick way to a device whose set-up is done, for those who need no keys: the secrets of these wallets can't be opened.
 * A reload finds what the app has changed since.
 */
export async function rememberWallets(page: Page, addresses: readonly string[], publicKey?: Uint8Array): Promise<void> {
  await page.addInitScript(
    (values) => {
      // It runs in frames too, and one that failed to load has no storage.
      if (window !== top || localStorage.getItem('isFilled')) return;
      localStorage.setItem('isFilled', 'true');
      for (const [key, value] of Object.entries(values)) localStorage.setItem(`quillon/default/${key}`, `${value}`);
    },
    rememberedWallets(addresses, publicKey),
  );
}

/** What the app keeps under a key. */
export const stored = (page: Page, key: string): Promise<string | null> =>
  page.evaluate((key) => localStorage.getItem(`quillon/default/${key}`), key);

/** Changes the record of the device's wallets. The next start reads it. */
export const changeAppState = (page: Page, changes: { selected?: number; version?: number }): Promise<void> =>
  page.evaluate((changes) => {
    const key = 'quillon/default/app_state';
    localStorage.setItem(key, JSON.stringify({ ...JSON.parse(localStorage.getItem(key)!), ...changes }));
  }, changes);

/** Takes all that a table of the browser's database holds, as a phone may lose its keys. */
export const emptyTable = (page: Page, database: string, table: string): Promise<void> =>
  page.evaluate(
    ([database, table]) =>
      new Promise<void>((resolve, reject) => {
        const opening = indexedDB.open(database!);
        opening.onerror = () => reject(opening.error);
        opening.onsuccess = () => {
          const emptying = opening.result.transaction(table!, 'readwrite');
          emptying.objectStore(table!).clear();
          emptying.oncomplete = () => resolve(opening.result.close());
          emptying.onabort = () => reject(emptying.error);
        };
      }),
    [database, table],
  );

type DeviceAnswer = 'Confirm' | 'Cancel' | 'Too many tries' | 'Key is missing' | 'Biometrics changed';

/** Presses a button of the window that stands for the phone's own prompt. */
export const answerDevice = (page: Page, answer: DeviceAnswer): Promise<void> =>
  page.getByRole('dialog', { name: 'Device confirmation' }).getByRole('button', { name: answer, exact: true }).click();

/** On whatever pad is open, which then has 700 ms to judge the code. */
export async function enterPasscode(page: Page, code: string): Promise<void> {
  const key = (digit: string) => page.getByRole('button', { name: digit, exact: true });
  // On a busy machine a pad that slides in may stand still for some frames, and then move from under the first press.
  await key('0').evaluate(async (element) => {
    const moves = document.getAnimations().filter(({ effect }) => (effect as KeyframeEffect).target?.contains(element));
    await Promise.allSettled(moves.map(({ finished }) => finished));
  });
  for (const digit of code) await key(digit).click();
  await page.clock.runFor(700);
}

/** Sets a new PIN code, once its pad comes up. */
export async function choosePasscode(page: Page, code: string): Promise<void> {
  for (const title of ['Create PIN code', 'Confirm new PIN code']) {
    await expect(page.getByText(title)).toBeVisible();
    await page.keyboard.type(code, { delay: 50 });
  }
}

/** Tries a wrong PIN code, and waits until the pad has said so and is as before. */
export async function enterWrongPasscode(page: Page): Promise<void> {
  await enterPasscode(page, '4321');
  const message = page.getByText('Incorrect PIN code');
  await expect(message).toBeVisible();
  await page.clock.runFor(1500);
  await expect(message).toHaveCount(0);
}

export const setVisibility = (page: Page, state: 'hidden' | 'visible') =>
  page.evaluate((state) => {
    Object.defineProperty(document, 'visibilityState', { configurable: true, get: () => state });
    document.dispatchEvent(new Event('visibilitychange'));
  }, state);

/** As if the user had gone to another app. */
export async function leaveFor(page: Page, minutes: number): Promise<void> {
  await setVisibility(page, 'hidden');
  await page.clock.runFor(minutes * 60_000);
  await setVisibility(page, 'visible');
}

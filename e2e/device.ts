import { expect, type Page } from '@playwright/test';
import type { WalletVersions } from '@/ton/wallets/versions';

/** A phrase whose wallets begin with EQDSLOFV… (V5R1) and EQAYZ-rc… (V4R2). */
export const phrase =
  'hospital stove relief fringe tongue always charge angry urge sentence again match ' +
  'nerve inquiry senior coconut label tumble carry category beauty bean road solution';

/** What a device holds that has been in use for a while. */
export interface Device {
  /** The first is selected. Each is a V5R1 wallet unless it says otherwise. */
  wallets?: readonly { phrase: string; version?: WalletVersions }[];
  /** Null for a device that only its own vault opens. */
  passcode?: string | null;
  biometrics?: boolean;
  /** Whether the app asks who is there. It has just been unlocked. */
  lock?: boolean;
  isBackedUp?: boolean;
  isTestnet?: boolean;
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
    lock: false,
    isBackedUp: true,
    isTestnet: false,
    ...device,
  });
  if (device.biometrics) await answerDevice(page, 'Confirm');
  return filled;
}

type DeviceAnswer = 'Confirm' | 'Cancel' | 'Too many tries' | 'Key is missing' | 'Biometrics changed';

/** Presses a button of the window that stands for the phone's own prompt. */
export const answerDevice = (page: Page, answer: DeviceAnswer): Promise<void> =>
  page.getByRole('dialog', { name: 'Device confirmation' }).getByRole('button', { name: answer, exact: true }).click();

/** On whatever pad is open, which then has 700 ms to judge the code. */
export async function enterPasscode(page: Page, code: string): Promise<void> {
  for (const digit of code) await page.getByRole('button', { name: digit, exact: true }).click();
  await page.clock.runFor(700);
}

/** Tries a wrong PIN code, and waits until the pad has said so and is as before. */
export async function enterWrongPasscode(page: Page): Promise<void> {
  await enterPasscode(page, '4321');
  const message = page.getByText('Incorrect PIN code');
  await expect(message).toBeVisible();
  await page.clock.runFor(1500);
  await expect(message).toHaveCount(0);
}

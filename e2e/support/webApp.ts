import { expect, type Page } from '@playwright/test';
import { appOrigin } from '../../localnet/hosts';
import { drawCode } from '../../src/testing/codes';
import { enterPasscode } from './device';
import { button, press } from './screen';
import { expectHome } from './send';

/** "Sample app", in a browser of its own beside the phone: its clock is the real one. */
export async function openWebApp(page: Page): Promise<Page> {
  const webApp = await (await page.context().browser()!.newContext()).newPage();
  page.once('close', () => webApp.context().close());
  await webApp.goto(appOrigin('webApp'));
  return webApp;
}

/** One line for each thing that the wallet has said, apart from "connect". */
export const answers = (webApp: Page) => webApp.getByRole('list', { name: 'Answers' }).getByRole('listitem');

/** The link that a press on this button makes the app show. */
export async function linkOf(webApp: Page, name: 'Connect' | 'Request link'): Promise<string> {
  const link = webApp.locator('#link');
  const before = await link.textContent();
  await press(webApp, name);
  await expect.poll(async () => ![before, ''].includes(await link.textContent())).toBe(true);
  return (await link.textContent())!;
}

export const openLink = (page: Page, link: string) => page.evaluate((link) => testHook.openLink(link), link);

/** Holds the code of a link up to the phone. */
export async function scan(page: Page, link: string): Promise<void> {
  const buffer = await drawCode(link, 500);
  await press(page, 'Scan');
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), press(page, 'Choose a picture')]);
  await chooser.setFiles({ name: 'code.jpg', mimeType: 'image/jpeg', buffer });
}

/** Up to the open "Connection request", on the page "app". */
export async function askToConnect(page: Page, webApp: Page): Promise<void> {
  await openLink(page, await linkOf(webApp, 'Connect'));
  await expect(page.getByText('Connection request')).toBeVisible();
}

/** Presses a screen's button that asks for the PIN code of `fillDevice`, and gives that. */
export async function approve(page: Page, name: 'Connect' | 'Sign'): Promise<void> {
  await press(page, name);
  await enterPasscode(page, '1234');
}

/** From home and back there. `wallet` is the name of one that isn't selected. */
export async function connect(page: Page, webApp: Page, wallet?: string): Promise<void> {
  await askToConnect(page, webApp);
  if (wallet) await page.getByRole('radio', { name: wallet }).click();
  await approve(page, 'Connect');
  await expect(webApp.locator('#proof')).toHaveText('Proof accepted');
  await button(page, 'Back').click();
  await expectHome(page);
}

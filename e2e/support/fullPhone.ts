import type { Page } from '@playwright/test';
import { WalletVersions } from '@/ton/wallets/versions';
import { people, sampleWallets } from '../../localnet/people';
import { samplePhrase } from '../../localnet/sample';
import type { Localnet } from '../../localnet/start';
import { placeOrder } from '../../src/testing/exchange';
import { openEnrolledHome } from './card';
import type { Device } from './device';
import { connect, openWebApp } from './webApp';

/**
 * Home of a phone on which every feature is in use, behind the passcode 1234. The first wallet (V4R2) has stakes, cards, a
 * connected web app and an exchange order, the second (V5R1) tokens and a long history; both have SOL. Works for tests and benches alike.
 */
export async function openFullPhone(
  localnet: Localnet,
  openPage: (name: string) => Promise<Page>,
  device: Device = {},
): Promise<Page> {
  const [first, second] = [sampleWallets.v4R2, sampleWallets.v5R1].map(({ wallet }) => wallet.address.toString());
  for (const address of [first!, second!]) await localnet.control.cardUser({ address, sample: true });
  await placeOrder(localnet, { wallet: first! });
  const wallets = [{ phrase: samplePhrase, version: WalletVersions.v4R2 }, { phrase: samplePhrase }];
  const page = await openEnrolledHome(openPage, { wallets, lock: false, ...device });
  await page.evaluate(
    (alice) => testHook.addContacts({ [alice]: { name: 'Alice' } }),
    people.alice.wallet.address.toString(),
  );
  const webApp = await openWebApp(page);
  await connect(page, webApp);
  await webApp.context().close();
  return page;
}

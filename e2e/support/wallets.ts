import type { Page } from '@playwright/test';
import { WalletVersions } from '@/ton/wallets/versions';
import { samplePhrase } from '../../localnet/sample';
import { fillDevice } from './device';
import { test as base, expect } from './localnet';
import { phrase } from './phrase';

export { expect };

/**
 * For the page "sync", on a device with three wallets. The first holds 12.5 REZA and nothing else, the second 250 REZA and
 * tokens, and 100 REZA on testnet. The third is empty, and the only one of another phrase.
 */
export const test = base.extend<{ wallets: undefined }>({
  wallets: [
    async ({ openPage }, use) => {
      const first = { phrase: samplePhrase, version: WalletVersions.v4R2 };
      await fillDevice(openPage, { wallets: [first, { phrase: samplePhrase }, { phrase }] });
      await use(undefined);
    },
    { auto: true },
  ],
});

export const status = (page: Page, name: 'Balance' | 'Value' | 'Sync') => page.getByRole('status', { name });

/** Presses one of the switches for wallet, network and currency. */
export const choose = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).click();

const list = (page: Page, name: string) => page.getByRole('list', { name });
export const tokens = (page: Page) => list(page, 'Tokens');
export const token = (page: Page, symbol: string) => tokens(page).getByRole('listitem').filter({ hasText: symbol });
export const party = (page: Page, name: string) =>
  list(page, 'Parties').getByRole('listitem').filter({ hasText: name });

/** The cache is written once a second. */
export const letItSave = (page: Page) => page.clock.runFor(2000);

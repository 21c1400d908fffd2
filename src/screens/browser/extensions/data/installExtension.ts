import type { WalletAccount } from '@/core/appState/appState';
import { domainOf } from '@/core/links/domains';
import type { WalletKeys } from '@/security/keys/walletKeys';
import { addExtension } from '@/sync/apps/extensions';
import { createDomainKeyIfNeeded } from '../../../webview/data/domainKeys';

interface Consent {
  account: WalletAccount;
  isTestnet: boolean;
  /** Asked only when the app's host has no key yet. */
  openKeys(): WalletKeys | Promise<WalletKeys>;
}

/** Gives the app's host a domain key of the wallet. False when the wallet's keys don't open. */
export const admitApp = async (url: string, consent: Consent): Promise<boolean> =>
  (await createDomainKeyIfNeeded({ host: domainOf(url), ...consent })) !== false;

/** The same, and the app joins the wallet's extensions on all its devices. */
export async function installExtension(
  { url, title, image }: { url: string; title?: string; image?: string },
  consent: Consent,
): Promise<boolean> {
  if (!(await admitApp(url, consent))) return false;
  addExtension(consent.account, { isTestnet: consent.isTestnet }, url, title, image);
  return true;
}

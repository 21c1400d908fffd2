/*
 * Answers which command tests a file that unit tests miss. `commandFor` sorts out files that only
 * phones run, then browser tests themselves, and looks up the rest by folder in `browserTests`.
 * The order of the folders in that table has no effect, but a folder inside another must repeat
 * the tests it shares with the outer one, as nothing is inherited.
 */
import { basename } from 'node:path';

/** The browser tests that go through a folder's code. Of several folders around a file the innermost counts. */
export const browserTests: Readonly<Record<string, string>> = {
  localnet: 'localnet firstDay',
  'e2e/pages': 'everyRoute gallery',
  'e2e/support': 'firstDay everyRoute',

  'src/app': 'start shell',
  'src/app/home': 'shell home',
  'src/app/ledger': 'ledgerHome',

  'src/screens/banners': 'banners',
  'src/screens/browser': 'browser',
  'src/screens/card': 'cardPages cardService',
  'src/screens/card/accounts': 'cardAccounts',
  'src/screens/chat': 'chat',
  'src/screens/history': 'history',
  'src/screens/history/preview': 'preview',
  'src/screens/history/solana': 'solanaWallet',
  'src/screens/home': 'home shell',
  'src/screens/home/solana': 'solanaWallet',
  'src/screens/ledger/connect': 'ledgerConnect',
  'src/screens/ledger': 'ledgerSend',
  'src/screens/links': 'links receive',
  'src/screens/onboarding': 'onboarding import',
  'src/screens/products': 'products jettons',
  'src/screens/requests': 'walletRequests cardService',
  'src/screens/settings': 'settings',
  'src/screens/settings/contacts': 'contacts',
  'src/screens/settings/developer': 'developer',
  'src/screens/settings/removal': 'removal',
  'src/screens/staking': 'staking',
  'src/screens/swap': 'swap',
  'src/screens/tonconnect': 'connect requests',
  'src/screens/transfer': 'confirm send',
  'src/screens/transfer/confirm': 'confirm consent send',
  'src/screens/transfer/migration': 'consent',
  'src/screens/transfer/solana': 'solanaSend solanaRequests',
  'src/screens/webview': 'pages pageRequests domainKey',

  'src/security': 'passcode lock',
  'src/security/keys': 'vault keyStore keeping',
  'src/security/ledger': 'ledgerSend',
  'src/security/lock': 'lock agreement',
  'src/security/pgp': 'pgp',
  'src/security/removal': 'removal',

  'src/navigation': 'shell links',

  'src/ui': 'gallery everyRoute',
  'src/ui/addresses': 'addresses',
  'src/ui/animations': 'animations',
  'src/ui/assets': 'products home',
  'src/ui/feedback': 'feedback',
  'src/ui/sections': 'sections products',
  'src/ui/transfer': 'confirm preview',

  'src/i18n': 'languages',

  'src/sync': 'sync home',
  'src/sync/apps': 'browser core',
  'src/sync/cache': 'answers sync',
  'src/sync/card': 'cardAccounts cardService',
  'src/sync/exchange': 'swap',
  'src/sync/history': 'history',
  'src/sync/jettons': 'jettons products',
  'src/sync/parties': 'contacts',
  'src/sync/prices': 'prices',
  'src/sync/solana': 'solanaWallet',
  'src/sync/staking': 'staking',
  'src/sync/tonconnect': 'connect requests',
  'src/sync/transfers': 'confirm outcomes',

  'src/core': 'core settings damagedStore',
  'src/platform': 'shell vault',
  'src/platform/browserDevice': 'vault ledgerConnect',
  'src/platform/ledger': 'ledgerConnect',
  'src/platform/pageView': 'pageView',
  'src/ton': 'ton send',
  'src/solana': 'solanaSend',
  'src/tonconnect': 'connect pageRequests',
  'src/ledger': 'ledgerSend',
};

/** The command whose tests go through a file that no unit test reaches. `files` are all of the project. */
export function commandFor(path: string, files: ReadonlySet<string>): string | undefined {
  // The path without its ending, or the whole path if it is no TypeScript file.
  const [, stem = path] = /^(.*)\.tsx?$/.exec(path) ?? [];
  // No browser runs a file that has a twin for the web.
  const isOfPhones =
    path.startsWith('phones/') || stem.endsWith('.ios') || files.has(`${stem}.web${path.slice(stem.length)}`);
  // Comes before the folders are looked at: `src/platform/vault.ts` with a
  // `src/platform/vault.web.ts` beside it gets the phone tests, although `src/platform` has
  // browser tests. The twin must have the same ending, `.ts` or `.tsx`, to be found.
  if (isOfPhones) return 'npm run test:phones';
  // A browser test is its own test: `e2e/send.spec.ts` gives `npm run e2e send`.
  if (stem.endsWith('.spec')) return `npm run e2e ${basename(stem, '.spec')}`;
  // The slash keeps a folder from matching another whose name merely begins the same, as `src/ui`
  // would match `src/uikit`.
  const around = Object.keys(browserTests).filter((folder) => path.startsWith(`${folder}/`));
  // All that match are beginnings of the same path, so the longest is the innermost. For a file in
  // `src/screens/card/accounts` that is `cardAccounts`, and the two tests of `src/screens/card`
  // are left out.
  const [innermost] = around.sort((one, other) => other.length - one.length);
  // Undefined when no folder matches, and the caller then has no command to name.
  return innermost && `npm run e2e ${browserTests[innermost]}`;
}

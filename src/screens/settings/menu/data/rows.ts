/*
 * Describes the settings menu as a table: each row names its group, text and icon, and may carry
 * functions that take the current `Menu`. The table itself is constant, and all that varies comes
 * in through that argument. `shownGroups` walks the groups in their fixed order, keeps the rows
 * whose `isShown` is absent or true, and drops a group left empty, so no blank card is drawn.
 */
import { openOutside } from '@/core/links/openOutside';
import { settings } from '@/core/settings';
import { type TextKey, t } from '@/i18n/t';
import { openWithInApp } from '@/navigation/links/openWithInApp';
import type { TypedNavigation } from '@/navigation/typedNavigation';
import { isAndroid } from '@/platform/os';
import type { IconName } from '@/ui/icons/paths';
import type { ThemeStyle } from '@/ui/theme/themeStyle';

/** What the rows of the menu depend on. */
export interface Menu {
  /**
   * Lets the rows open screens without calling hooks, which a constant table could not do.
   */
  navigate: TypedNavigation['navigate'];
  /**
   * Its promise keeps the support row busy until it settles.
   */
  onSupport: () => Promise<void>;
  /**
   * Decides between the two ways out: one row for a Ledger account, two for other wallets.
   */
  isLedger: boolean;
  /** Asks, and forgets the hardware wallet's account. */
  onLedgerLogout: () => void;
  hasCardProducts: boolean;
  onSpendingAccounts: () => void;
  /**
   * Shows the migration row, but only together with `hasKeys`.
   */
  hasOldWallets: boolean;
  currency: string;
  /** The wallet's own, in the chosen form. */
  address: string;
  themeStyle: ThemeStyle;
  languageTitle: string;
}

/** From the top down. */
const groups = ['wallet', 'app', 'help', 'legal', 'danger'] as const;

interface MenuRow {
  /**
   * Chooses the card. Within a card the order of `rows` counts.
   */
  group: (typeof groups)[number];
  /**
   * Serves as the row's React key too, so it must not occur twice in one group.
   */
  text: TextKey;
  icon: IconName;
  /**
   * Asked for again on each drawing, so it must be cheap and change nothing.
   */
  hint?: (menu: Menu) => string;
  /** Always when absent. */
  isShown?: (menu: Menu) => boolean;
  action?: (menu: Menu) => void;
  /** In place of `action`: the row is busy until it has ended. */
  work?: (menu: Menu) => Promise<void>;
}

/**
 * Shared by the rows that make no sense for a hardware wallet. The last row of the table tests the
 * opposite, so the 'danger' group is never empty.
 */
const hasKeys = ({ isLedger }: Menu) => !isLedger;

const rows: readonly MenuRow[] = [
  {
    group: 'wallet',
    text: 'security.title',
    icon: 'shield',
    isShown: hasKeys,
    action: ({ navigate }) => navigate('Security'),
  },
  {
    group: 'wallet',
    text: 'settings.nuvelaAccounts',
    icon: 'card',
    isShown: (menu) => hasKeys(menu) && menu.hasCardProducts,
    action: ({ onSpendingAccounts }) => onSpendingAccounts(),
  },
  {
    group: 'wallet',
    text: 'settings.migrateOldWallets',
    icon: 'wallet',
    isShown: (menu) => hasKeys(menu) && menu.hasOldWallets,
    action: ({ navigate }) => navigate('Migration'),
  },
  { group: 'wallet', text: 'settings.spamFilter', icon: 'spam', action: ({ navigate }) => navigate('SpamFilter') },
  { group: 'wallet', text: 'contacts.title', icon: 'addressBook', action: ({ navigate }) => navigate('Contacts') },
  {
    group: 'wallet',
    text: 'settings.primaryCurrency',
    icon: 'currency',
    hint: ({ currency }) => currency,
    action: ({ navigate }) => navigate('Currency'),
  },
  {
    group: 'wallet',
    text: 'newAddressFormat.title',
    icon: 'link',
    // The start is enough to tell the forms apart: on the main network a wallet in the basic
    // workchain begins with EQ when bounceable and with UQ when not. An empty address gives an
    // empty hint.
    hint: ({ address }) => address.slice(0, 2),
    action: ({ navigate }) => navigate('NewAddressFormat'),
  },
  {
    group: 'app',
    text: 'settings.theme',
    icon: 'theme',
    // The key is put together from the style, so each style needs a text under `theme.`.
    hint: ({ themeStyle }) => t(`theme.${themeStyle}`),
    action: ({ navigate }) => navigate('Theme'),
  },
  {
    group: 'app',
    text: 'settings.language',
    icon: 'language',
    hint: ({ languageTitle }) => languageTitle,
    action: ({ navigate }) => navigate('Language'),
  },
  { group: 'app', text: 'settings.searchEngine', icon: 'search', action: ({ navigate }) => navigate('SearchEngine') },
  { group: 'help', text: 'settings.support.title', icon: 'support', work: ({ onSupport }) => onSupport() },
  { group: 'help', text: 'settings.telegram', icon: 'chat', action: () => openWithInApp(settings.CHANNEL_URL) },
  { group: 'help', text: 'settings.rateApp', icon: 'star', action: () => openOutside(reviewsUrl()) },
  { group: 'legal', text: 'settings.termsOfService', icon: 'document', action: ({ navigate }) => navigate('Terms') },
  { group: 'legal', text: 'settings.privacyPolicy', icon: 'lock', action: ({ navigate }) => navigate('Privacy') },
  {
    group: 'danger',
    text: 'settings.disconnectWallet',
    icon: 'logout',
    isShown: hasKeys,
    action: ({ navigate }) => navigate('Logout'),
  },
  {
    group: 'danger',
    text: 'settings.deleteWallet',
    icon: 'trash',
    isShown: hasKeys,
    action: ({ navigate }) => navigate('DeleteAccount'),
  },
  {
    group: 'danger',
    text: 'common.logout',
    icon: 'logout',
    isShown: ({ isLedger }) => isLedger,
    action: ({ onLedgerLogout }) => onLedgerLogout(),
  },
];

/** The groups that have something to show, each with those rows. */
export const shownGroups = (menu: Menu) =>
  groups
    .map((group) => ({ group, rows: rows.filter((row) => row.group === group && (row.isShown?.(menu) ?? true)) }))
    .filter(({ rows }) => rows.length > 0);

/**
 * Built on the press, not when the module loads, so a malformed store address would throw only
 * then. `set` replaces a parameter of the same name and keeps the others.
 */
function reviewsUrl(): string {
  const url = new URL(isAndroid ? settings.ANDROID_STORE_URL : settings.IOS_STORE_URL);
  if (isAndroid) url.searchParams.set('showAllReviews', 'true');
  else url.searchParams.set('action', 'write-review');
  return url.href;
}

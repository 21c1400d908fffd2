/** Event names as the analytics projects know them, misspelt ones included. */
export const MixpanelEvent = {
  Reset: 'reset',
  Screen: 'screen',
  ButtonPress: 'button_press',
  AppOpen: 'app_open',
  AppClose: 'app_close',
  Nuvela: 'nuvela',
  NuvelaReload: 'nuvela_reload',
  NuvelaEnrollment: 'nuvela_entrollment',
  NuvelaInfo: 'nuvela_info',
  NuvelaInfoClose: 'nuvela_info_close',
  NuvelaLoadingTime: 'nuvela_loading_time',
  nuvelaLongLoadingTime: 'nuvela_long_loading_time',
  NuvelaEnrollmentClose: 'nuvela_entrollment_close',
  NuvelaBanner: 'nuvela_banner',
  NuvelaBannerView: 'nuvela_banner_view',
  NuvelaClose: 'nuvela_close',
  NuvelaChangellyBanner: 'nuvela_changelly_banner',
  NuvelaChangellyBannerClose: 'nuvela_changelly_banner_close',
  Connect: 'connect',
  Transfer: 'transfer',
  TransferCancel: 'transfer_cancel',
  ProductBannerClick: 'product_banner_click',
  BrowserSearch: 'browser_search',
  AppStart: 'app_start',
  WalletCreate: 'wallet_create',
  WalletImport: 'wallet_import',
  WalletNewSeedCreated: 'wallet_new_seed_created',
  WalletSeedImported: 'wallet_seed_imported',
} as const;
/**
 * The union of the event strings, such as 'app_start', not of the constant's keys. `trackEvent`
 * uses it to index `EventProperties`, so a name added above needs an entry there too.
 */
export type MixpanelEvent = (typeof MixpanelEvent)[keyof typeof MixpanelEvent];

/**
 * Allows `{}` but no property with a value, so an event without details can't be given some by
 * mistake.
 */
type Nothing = Record<string, never>;

type BannerShown = {
  id: string | number;
  /** Friendly address. */
  wallet: string | undefined;
  /**
   * A property of the event only. The project that gets the event follows from the separate
   * `isTestnet` argument of `trackEvent`, so callers have to keep the two in step.
   */
  isTestnet: boolean;
  screen: string;
  isDogs?: boolean;
};

/** Durations are in milliseconds. */
type Loading = {
  /** The page's kind. */
  type?: string;
  duration: number;
};

/**
 * The amount is text because a number would round amounts above 2^53.
 */
type Sent = {
  /** Address, or "batch". */
  target: string;
  /** In decimal digits. */
  amount: string;
};

type NewWallet = {
  isTestnet: boolean;
  additionalWallet: boolean;
};

/** What each event tells. */
export interface EventProperties {
  reset: Nothing;
  /**
   * The open index lets `trackScreen` add a screen's own properties. They are spread after
   * `screen`, so one of that name would replace it.
   */
  screen: { screen: string; [property: string]: unknown };
  button_press: {
    button: 'support' | 'support_new' | 'support_with_message' | 'help_center' | 'about_seed';
    isLoggedIn: boolean;
  };
  app_open: { url: string; domain: string; protocol: 'quillon-x' | 'tonconnect' };
  app_close: { url: string; domain: string; duration: number; protocol: 'quillon-x' | 'tonconnect' };
  nuvela: { url: string };
  nuvela_reload: { route: string };
  /**
   * Keys repeat the event strings letter by letter, "entrollment" included. Correcting the
   * spelling here alone would part the entry from its event.
   */
  nuvela_entrollment: Nothing;
  nuvela_info: Nothing;
  nuvela_info_close: Nothing;
  nuvela_loading_time: Loading;
  nuvela_long_loading_time: Loading;
  nuvela_entrollment_close: Nothing;
  nuvela_banner: BannerShown;
  nuvela_banner_view: BannerShown;
  nuvela_close: Loading;
  nuvela_changelly_banner: { address: string };
  nuvela_changelly_banner_close: { address: string };
  connect: Nothing;
  transfer: Sent;
  transfer_cancel: Sent;
  /**
   * Two shapes share one event: a product with an address, or an entry with its id and link, where
   * `type` tells a banner from a list.
   */
  product_banner_click:
    | { product: string; address: string }
    | { id: string | number; product_url: string; type: 'banner' | 'list' };
  browser_search: { url: string; query: string };
  /** `source` is the link that opened the app, or "none". */
  app_start: { isTestnet: boolean; source: string };
  wallet_create: Nothing;
  wallet_import: Nothing;
  wallet_new_seed_created: NewWallet;
  wallet_seed_imported: NewWallet;
}

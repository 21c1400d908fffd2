// biome-ignore lint/style/noRestrictedImports: a build without settings talks to the local network, at its ports
import { localSettings } from '../../localnet/appSettings';

/**
 * What differs from build to build: hosts, keys and ids. Each can be set as EXPO_PUBLIC_ and its name. A build without
 * any is the local one; as soon as one names a server over https, every one must be set that the local build has.
 *
 * The bundler puts the values in at build time, so each variable has to be written out.
 */
const variables = {
  /** The maker's service API, one address for both networks. */
  SERVICE_URL: process.env.EXPO_PUBLIC_SERVICE_URL,
  /** Origin of the maker's older connect service, without a slash at the end. */
  CONNECT_SERVICE_URL: process.env.EXPO_PUBLIC_CONNECT_SERVICE_URL,
  KNOWN_JETTONS_URL: process.env.EXPO_PUBLIC_KNOWN_JETTONS_URL,
  TON_MAINNET_URL: process.env.EXPO_PUBLIC_TON_MAINNET_URL,
  TON_TESTNET_URL: process.env.EXPO_PUBLIC_TON_TESTNET_URL,
  /** Solana's nodes: the provider's, which takes `HELIUS_API_KEY`, and the cluster's public one. Testnet means devnet. */
  SOLANA_RPC_URL: process.env.EXPO_PUBLIC_SOLANA_RPC_URL,
  TESTNET_SOLANA_RPC_URL: process.env.EXPO_PUBLIC_TESTNET_SOLANA_RPC_URL,
  SOLANA_PUBLIC_RPC_URL: process.env.EXPO_PUBLIC_SOLANA_PUBLIC_RPC_URL,
  TESTNET_SOLANA_PUBLIC_RPC_URL: process.env.EXPO_PUBLIC_TESTNET_SOLANA_PUBLIC_RPC_URL,

  /** The maker's liquid staking pool on mainnet, in the form EQ…: also the master of its jetton. */
  LIQUID_POOL_ADDRESS: process.env.EXPO_PUBLIC_LIQUID_POOL_ADDRESS,
  TESTNET_LIQUID_POOL_ADDRESS: process.env.EXPO_PUBLIC_TESTNET_LIQUID_POOL_ADDRESS,
  /** Accounts of the nominator pools in `knownPools.ts`, written like a link's parameters: "nominators1=EQ…&club1=EQ…". */
  STAKING_POOLS: process.env.EXPO_PUBLIC_STAKING_POOLS,
  TESTNET_STAKING_POOLS: process.env.EXPO_PUBLIC_TESTNET_STAKING_POOLS,
  /** Origin of the staking indexer, one for both networks, without a slash at the end. */
  STAKING_INDEXER_URL: process.env.EXPO_PUBLIC_STAKING_INDEXER_URL,
  /** The home page of the issuer of USDe. */
  ETHENA_URL: process.env.EXPO_PUBLIC_ETHENA_URL,
  /** Origin of the exchange where shares are swapped at once, without a slash at the end. */
  DEDUST_URL: process.env.EXPO_PUBLIC_DEDUST_URL,
  /**
   * Accounts of the parties in `knownParties.ts`, written like a link's parameters: "okx=EQ…&okx=EQ…&fragment=EQ…". Parties
   * without a name there need one here, "dex.name=…", and any may get a picture, "dex.picture=https…".
   */
  KNOWN_WALLETS: process.env.EXPO_PUBLIC_KNOWN_WALLETS,
  TESTNET_KNOWN_WALLETS: process.env.EXPO_PUBLIC_TESTNET_KNOWN_WALLETS,
  /** The ticker of a community's jetton, guarded against imitations like the well-known ones. */
  COMMUNITY_TICKER: process.env.EXPO_PUBLIC_COMMUNITY_TICKER,
  /** The TON DNS zone of the messenger's user names, with its first dot. */
  MESSENGER_ZONE: process.env.EXPO_PUBLIC_MESSENGER_ZONE,
  /** An address that is never offered as a recent recipient. */
  NEVER_RECENT_ADDRESS: process.env.EXPO_PUBLIC_NEVER_RECENT_ADDRESS,
  /** Stands in the recipient's field when a wallet is to be deleted. Two presses send all its coins there. */
  SWEEP_RECIPIENT: process.env.EXPO_PUBLIC_SWEEP_RECIPIENT,
  TESTNET_SWEEP_RECIPIENT: process.env.EXPO_PUBLIC_TESTNET_SWEEP_RECIPIENT,

  APPLICATION_ID: process.env.EXPO_PUBLIC_APPLICATION_ID,
  /** A whole number that grows with each build that is handed out. */
  BUILD_NUMBER: process.env.EXPO_PUBLIC_BUILD_NUMBER,
  /** Separated by blanks. */
  SANDBOX_APPLICATION_IDS: process.env.EXPO_PUBLIC_SANDBOX_APPLICATION_IDS,

  APPSFLYER_KEY: process.env.EXPO_PUBLIC_APPSFLYER_KEY,
  MIXPANEL_PROD: process.env.EXPO_PUBLIC_MIXPANEL_PROD,
  MIXPANEL_DEV: process.env.EXPO_PUBLIC_MIXPANEL_DEV,
  MIXPANEL_SANDBOX: process.env.EXPO_PUBLIC_MIXPANEL_SANDBOX,
  MIXPANEL_NUVELA_PROD: process.env.EXPO_PUBLIC_MIXPANEL_NUVELA_PROD,
  MIXPANEL_NUVELA_STAGE: process.env.EXPO_PUBLIC_MIXPANEL_NUVELA_STAGE,
  HELIUS_API_KEY: process.env.EXPO_PUBLIC_HELIUS_API_KEY,
  INTERCOM_APP: process.env.EXPO_PUBLIC_INTERCOM_APP,
  INTERCOM_ANDROID_API: process.env.EXPO_PUBLIC_INTERCOM_ANDROID_API,
  INTERCOM_IOS_API: process.env.EXPO_PUBLIC_INTERCOM_IOS_API,

  /** Hosts of the product's own web links, one for each network. */
  WEB_HOST: process.env.EXPO_PUBLIC_WEB_HOST,
  TESTNET_WEB_HOST: process.env.EXPO_PUBLIC_TESTNET_WEB_HOST,
  /** The link host of another wallet app, whose transfer and connect links are read too. */
  OTHER_WALLET_HOST: process.env.EXPO_PUBLIC_OTHER_WALLET_HOST,
  /** Origins of the card service's web app, one for each network, without a slash at the end. */
  NUVELA_URL: process.env.EXPO_PUBLIC_NUVELA_URL,
  NUVELA_STAGE_URL: process.env.EXPO_PUBLIC_NUVELA_STAGE_URL,
  /** The same of its API. The socket's address follows from it. */
  NUVELA_API_URL: process.env.EXPO_PUBLIC_NUVELA_API_URL,
  NUVELA_STAGE_API_URL: process.env.EXPO_PUBLIC_NUVELA_STAGE_API_URL,
  /** Its support: a channel in a messenger, a form, and the help centre. */
  NUVELA_SUPPORT_URL: process.env.EXPO_PUBLIC_NUVELA_SUPPORT_URL,
  NUVELA_SUPPORT_FORM_URL: process.env.EXPO_PUBLIC_NUVELA_SUPPORT_FORM_URL,
  NUVELA_HELP_URL: process.env.EXPO_PUBLIC_NUVELA_HELP_URL,
  /** Origins of the assistant's chat service, one for each network. */
  CHAT_URL: process.env.EXPO_PUBLIC_CHAT_URL,
  CHAT_STAGE_URL: process.env.EXPO_PUBLIC_CHAT_STAGE_URL,
  /** Any text builds the phone's wallet in, which only a card issuer can: see `docs/phones.md`. */
  WALLET_PAY: process.env.EXPO_PUBLIC_WALLET_PAY,
  /** Hosts that any page may lead to inside its view, separated by blanks. A leading dot takes in the subdomains. */
  ALLOWED_DOMAINS: process.env.EXPO_PUBLIC_ALLOWED_DOMAINS,
  /** Domains that a page may have opened in the browser sheet, with their subdomains. Separated by blanks. */
  SAFE_DOMAINS: process.env.EXPO_PUBLIC_SAFE_DOMAINS,
  /** Host names of the card service's Solana API, one for each network, and the address of its program there. */
  NUVELA_SOLANA_HOST: process.env.EXPO_PUBLIC_NUVELA_SOLANA_HOST,
  NUVELA_STAGE_SOLANA_HOST: process.env.EXPO_PUBLIC_NUVELA_STAGE_SOLANA_HOST,
  NUVELA_PROGRAM_ADDRESS: process.env.EXPO_PUBLIC_NUVELA_PROGRAM_ADDRESS,
  /** Origins of the maker's web site and of its test site, without a slash at the end. */
  WEBSITE_URL: process.env.EXPO_PUBLIC_WEBSITE_URL,
  TESTNET_WEBSITE_URL: process.env.EXPO_PUBLIC_TESTNET_WEBSITE_URL,
  /** The maker's job offers. */
  JOB_OFFERS_URL: process.env.EXPO_PUBLIC_JOB_OFFERS_URL,
  /** Ends in /ipfs/ and is followed by the content id. */
  IPFS_GATEWAY_URL: process.env.EXPO_PUBLIC_IPFS_GATEWAY_URL,
  CHANGELLY_WIDGET_URL: process.env.EXPO_PUBLIC_CHANGELLY_WIDGET_URL,
  CHANGELLY_PRIVACY_URL: process.env.EXPO_PUBLIC_CHANGELLY_PRIVACY_URL,
  CHANGELLY_TERMS_URL: process.env.EXPO_PUBLIC_CHANGELLY_TERMS_URL,
  /** Followed by the order id. */
  CHANGELLY_TRANSACTION_URL: process.env.EXPO_PUBLIC_CHANGELLY_TRANSACTION_URL,
  CHANGELLY_MERCHANT_ID: process.env.EXPO_PUBLIC_CHANGELLY_MERCHANT_ID,
  /** The partner who sells coins for a bank card: the origins of its form and of its site, without a slash at the end. */
  BUY_PAGE_URL: process.env.EXPO_PUBLIC_BUY_PAGE_URL,
  BUY_SITE_URL: process.env.EXPO_PUBLIC_BUY_SITE_URL,
  /** The page that the swap partner has made for the app. Ends in a slash. */
  SWAP_PAGE_URL: process.env.EXPO_PUBLIC_SWAP_PAGE_URL,
  /** Followed by the transaction hash in lower-case hex. */
  TONVIEWER_TRANSACTION_URL: process.env.EXPO_PUBLIC_TONVIEWER_TRANSACTION_URL,
  /** Origin of the Solana explorer, without a slash at the end. */
  SOLANA_EXPLORER_URL: process.env.EXPO_PUBLIC_SOLANA_EXPLORER_URL,
  /** The number that the App Store has for the app. */
  APP_STORE_ID: process.env.EXPO_PUBLIC_APP_STORE_ID,
  /** The push service's id of the app. */
  PUSH_PROJECT_ID: process.env.EXPO_PUBLIC_PUSH_PROJECT_ID,
  IOS_STORE_URL: process.env.EXPO_PUBLIC_IOS_STORE_URL,
  ANDROID_STORE_URL: process.env.EXPO_PUBLIC_ANDROID_STORE_URL,
  /** The product's channel in a messenger. */
  CHANNEL_URL: process.env.EXPO_PUBLIC_CHANNEL_URL,
  /** The search engines, each without a slash at the end. Google suggests on another host than it searches on. */
  GOOGLE_SUGGEST_URL: process.env.EXPO_PUBLIC_GOOGLE_SUGGEST_URL,
  GOOGLE_SEARCH_URL: process.env.EXPO_PUBLIC_GOOGLE_SEARCH_URL,
  DUCKDUCKGO_URL: process.env.EXPO_PUBLIC_DUCKDUCKGO_URL,
  /**
   * Addresses and icons of the apps in `wellKnownDApps.ts`, written like a link's parameters: "maker=https…&maker.icon=https…".
   * Apps without a title there need one here, "dex.title=…".
   */
  WELL_KNOWN_APPS: process.env.EXPO_PUBLIC_WELL_KNOWN_APPS,
  /** The maker's support bot in a messenger. */
  SUPPORT_BOT_URL: process.env.EXPO_PUBLIC_SUPPORT_BOT_URL,
  /** Where the developer tools' web view starts. */
  DEV_PAGE_URL: process.env.EXPO_PUBLIC_DEV_PAGE_URL,
  TESTNET_DEV_PAGE_URL: process.env.EXPO_PUBLIC_TESTNET_DEV_PAGE_URL,
  /** Where the chain announced the non-bounceable form of wallet addresses, and where it is laid down. */
  ADDRESS_ANNOUNCEMENT_URL: process.env.EXPO_PUBLIC_ADDRESS_ANNOUNCEMENT_URL,
  ADDRESS_PROPOSAL_URL: process.env.EXPO_PUBLIC_ADDRESS_PROPOSAL_URL,
  /** Stands in the OpenPGP keys that the app makes. */
  PGP_CONTACT_EMAIL: process.env.EXPO_PUBLIC_PGP_CONTACT_EMAIL,
};

export type Settings = Readonly<Record<keyof typeof variables, string>>;

const local: Settings = localSettings;

const namesNoRealServer = (given: Partial<Settings>) =>
  !Object.values(given).some((value) => value?.startsWith('https:'));

/** What a value has to look like, by the end of its setting's name. */
const forms = [
  { names: /_URL$/, form: /^https?:\/\/[^\s/]+/, fault: 'is no web address' },
  { names: /_HOST$/, form: /^[^\s/]+$/, fault: 'is no host name' },
  { names: /^BUILD_NUMBER$/, form: /^\d+$/, fault: 'is no whole number' },
];

/** The settings of a build with these variables. Raises the list of what is missing or malformed. */
export function readSettings(given: Partial<Settings>): Settings {
  const names = Object.keys(local) as (keyof Settings)[];
  const isLocal = namesNoRealServer(given);
  const faults = names.flatMap((name) => {
    const value = given[name];
    if (!value) return isLocal || !local[name] ? [] : [`EXPO_PUBLIC_${name} is missing`];
    const fault =
      forms.find(({ names, form }) => names.test(name) && !form.test(value))?.fault ??
      // Without https a phone reaches only itself, where the local network's examples would lead.
      (!isLocal && value.includes('http:') && 'has an address without https');
    return fault ? [`EXPO_PUBLIC_${name} ${fault}`] : [];
  });
  if (faults.length > 0) throw new Error(`This build can't start:\n${faults.join('\n')}`);
  return Object.fromEntries(names.map((name) => [name, given[name] || local[name]])) as Settings;
}

export const settings = readSettings(variables);

export const isLocalBuild = namesNoRealServer(variables);

/** For so many milliseconds a pending transfer hides what is newer in the history. */
export const TRANSACTION_PROCESSING_TIMEOUT = 60_000;

import type { InfiniteData, QueryKey } from '@tanstack/react-query';
import { savedHints } from '../jettons/hintsFull';
import { type About, family, lookUpFamily, type NetworkName, type SolanaNetworkName } from './family';

const saved = true;
const ofAccount = { saved, chain: 'account', whose: 'address' } as const;
/** The newest five pages: paging goes on from there. */
const firstPages = ({ pages, pageParams }: InfiniteData<unknown>) => ({
  pages: pages.slice(0, 5),
  pageParams: pageParams.slice(0, 5),
});
const history = { saved: firstPages, chain: 'history', whose: 'address' } as const;
/** Streets, phone numbers and e-mail addresses stay off the device, wherever in the list a card stands. */
const withoutDeliveries = (value: unknown): unknown => {
  if (Array.isArray(value)) return value.map(withoutDeliveries);
  if (typeof value !== 'object' || !value) return value;
  const members = Object.entries(value).filter(([name]) => name !== 'delivery');
  return Object.fromEntries(members.map(([name, member]) => [name, withoutDeliveries(member)]));
};
const isIndexed = true;
const holdings = { saved, chain: 'holdings', whose: 'address', isIndexed } as const;

type Position = { pool: string; pendingDeposit: bigint; pendingWithdraw: bigint; withdraw: bigint };
/** A cycle ends with a transaction of the pool alone, and a withdrawal is paid before it reaches the member. */
const mayHaveSettled = (position: Position, touched: ReadonlySet<string>) =>
  touched.has(position.pool) && position.pendingDeposit + position.pendingWithdraw + position.withdraw > 0n;

// Families whose keys are put together below.
const account = family('account/:address', ofAccount);
const tonHistory = family('transactions/v2/:address', history);
const tonHistoryWithCards = family('transactions/v2/nuvela/:address', history);
const transactionStatus = family('transactions/status/:network/:hash', { chain: 'history' });
/** Personal data. */
const nuvela = family('nuvela/:address');
const nuvelaOtp = family('nuvela-otp/:address');
const nuvelaStatus = family('nuvela/:address/status', { saved });
const nuvelaIban = family('nuvela/:address/iban', { saved });
const nuvelaCards = family('nuvela/:address/cards/:kind', { saved: withoutDeliveries });
const nuvelaEvents = family('nuvela/:address/events/:cardId', { saved });
const nuvelaInvite = family('nuvela/:address/invite/v2', { saved });
const jettonWalletAddress = family('jettons/address/:address/master/:master', { saved });
const jettonPayload = family('jettons/address/:address/wallet/:jetton/payload');
const jettonHistory = family('jettons/address/:address/master/:master/transactions', {
  ...history,
  isIndexed,
});
const walletRequests = family('wallet-requests/:address', { saved });
const webApp = family('apps/:url', { saved });
const solanaAccount = family('solana/:address/:cluster', { saved });
/** Those that the app knows come first. */
const solanaTokens = family('solana/:address/:cluster/tokens', { saved: (all: unknown[]) => all.slice(0, 300) });
const solanaHistory = family('solana/:address/:cluster/transactions', { saved: firstPages });
const exchangeOrders = family('changelly/:address/transactions');
const exchangeCurrencies = family('changelly/:address/:currencyTo/currencies', { saved });

/**
 * The keys of all cached answers, each with its `family`: whose it is, and whether it is saved. A key also stands for
 * every longer key that begins with it.
 *
 * TON addresses are in the friendly form of their network (`addressKey`), or no block refreshes the answer; Solana
 * addresses are in Base58. A missing value is written as "".
 */
export const queries = {
  /** What is known about one account. */
  account: (address: string) => ({
    all: account(address),
    lite: [...account(address), 'lite'],
    /** The account is a jetton wallet. */
    jettonWallet: [...account(address), 'jettonWallet'],
    /** The account is a nominator pool. */
    stakingPool: {
      status: [...account(address), 'staking', 'status'],
      params: [...account(address), 'staking', 'params'],
    },
    oldWallets: [...account(address), 'oldWallets'],
  }),

  /** `pool` without the test flag on either network. */
  stakingChart: family('staking/chart/:pool/:period/:nominator', { saved }),
  stakingMember: family('staking/member/:pool/:address', {
    ...ofAccount,
    isChangedBy: (touched, { address }, position: Position | null | undefined) =>
      touched.has(address) || (!!position && mayHaveSettled(position, touched)),
  }),
  /** The positions of all members. */
  stakingMembers: family('staking/member/:pool'),
  stakingStatus: family('staking/status/:network', { saved }),
  stakingLiquid: family('staking/liquid/:pool', { saved }),
  stakingLiquidMember: family('staking/member/liquid/:pool/:address', { ...ofAccount, isIndexed }),
  stakingLiquidUsdeMember: family('staking/member/liquid/usde/:minter/:address', {
    ...ofAccount,
    isIndexed,
    isChangedBy: (touched, { minter, address }) => touched.has(minter) || touched.has(address),
  }),
  stakingAccountInfo: family('staking/accountInfo/:address', {
    ...ofAccount,
    isIndexed,
    isChangedBy: (touched, { address }, positions: Position[] | undefined) =>
      touched.has(address) || !!positions?.some((position) => mayHaveSettled(position, touched)),
  }),
  stakingWalletConfig: family('staking-wallet-config/:address', { saved }),
  stakingApy: family('staking/apy/:network', { saved }),
  stakingPoolApy: family('staking/poolApy/:pool', { saved }),
  usdeApy: family('staking/usdeApy/:network', { saved }),
  usdeRate: family('staking/usdeRate/:network', { saved }),

  /** Each filter that is a text or a list of texts adds one element, in the record's order. */
  transactionsV2: (address: string, isNuvela = false, filters: Record<string, unknown> = {}) => [
    ...(isNuvela ? tonHistoryWithCards : tonHistory)(address),
    ...Object.entries(filters).flatMap(([name, value]) => {
      if (Array.isArray(value)) return `${name}_${value.join(',')}`;
      return typeof value === 'string' ? `${name}_${value}` : [];
    }),
  ],
  /** TON and Solana history in one list. */
  transactionsV3: family('transactions/v3/:address/:solanaAddress', history),
  /** `hash` in hex. */
  transactionStatus: (hash: string, network: NetworkName) => transactionStatus(network, hash),

  /** What the card service knows about one wallet. */
  nuvela: (address: string) => ({
    all: nuvela(address),
    status: nuvelaStatus(address),
    cards: (kind: 'private' | 'public') => nuvelaCards(address, kind),
    notifications: (cardId: string) => nuvelaEvents(address, cardId),
    invite: nuvelaInvite(address),
    otp: nuvelaOtp(address),
    iban: nuvelaIban(address),
    profile: [...nuvela(address), 'profile'],
  }),

  contractMetadata: family('contractMetadata/:address', { saved }),
  contractInfo: family('contractInfo/:address', { saved }),
  serviceAddress: family('serviceAddress/:address', { saved }),

  chainConfig: family('config/:network', { saved }),
  serverConfig: family('serverConfig', { saved }),
  appConfig: family('appConfig/:network', { saved }),
  appVersionsConfig: family('appVersionsConfig/:network', { saved }),

  hintsFull: family('hints/full/:address', {
    ...holdings,
    saved: savedHints,
    // Jettons move between their own contracts, which the list names.
    isChangedBy(touched, _, hints: { addressesIndex: object } | undefined) {
      if (!hints) return false;
      for (const address of touched) if (Object.hasOwn(hints.addressesIndex, address)) return true;
      return false;
    },
  }),
  hintsExtra: family('hints/extra/:address', holdings),
  mintless: family('mintless/:address', { saved }),
  jettons: {
    masterContent: family('jettons/master/:master/content', { saved }),
    address: (owner: string) => ({
      wallet: (master: string) => jettonWalletAddress(owner, master),
      /** `jetton` is a master or one of its wallets. */
      walletPayload: (jetton: string) => jettonPayload(owner, jetton),
      transactions: (master: string) => jettonHistory(owner, master),
    }),
    known: family('jettons/known', { saved }),
    gaslessConfig: family('jettons/gaslessConfig/:network', { saved }),
  },

  tonPrice: family('tonPrice', { saved }),
  /** Codes joined by ",". */
  rates: family('rates/:tokens/:currencies', { saved }),
  /** `id` is the market service's number. */
  tokenInfo: family('tokenInfo/:id', { saved }),

  /** One synced value of a wallet. */
  cloud: family('cloud/:address/:name', { saved, isOwn: true }),
  walletRequests: (address: string, isTestnet: boolean, kind?: string) => [
    ...walletRequests(address),
    isTestnet,
    kind === 'pending-incoming' || kind === 'pending-outgoing' ? kind : 'all',
  ],

  /** One web app, by its URL or its manifest's. */
  apps: (url: string) => ({
    manifest: [...webApp(url), 'manifest'],
    appData: [...webApp(url), 'appData'],
    stats: [...webApp(url), 'stats'],
  }),
  allowedDomains: family('protect/allowedDomains', { saved }),
  banners: family('banners/:language/:version/:build', { saved }),
  browserListings: family('browserListings/:network', { saved }),
  nuvelaBrowserListings: family('browserListings/nuvela/:network', { saved }),

  solanaAccount: (address: string, network: SolanaNetworkName) => {
    const all = solanaAccount(address, network);
    return {
      all,
      wallet: [...all, 'wallet'],
      tokens: solanaTokens(address, network),
      transactions: solanaHistory(address, network),
      tokenTransactions: (mint: string) => [...solanaHistory(address, network), mint],
    };
  },
  solanaAccountHoldings: family('solanaAccountHoldings/:cluster/:account'),
  /** `accounts` as JSON. */
  solanaNewAccountsRent: family('solanaNewAccountsRent/:cluster/:accounts'),
  /** `order` as JSON. */
  solanaOrder: family('solanaOrder/:cluster/:sender/:order'),
  solanaMint: family('solanaMint/:cluster/:mint', { saved }),
  /** `transaction` in Base64. */
  solanaTransactionFees: family('solana/transactionFees/:network/:transaction'),

  exchangeEstimate: family('exchangeEstimate/:toCurrency/:fromCurrency/:amount'),
  /** Exchange orders of one wallet. */
  changelly: (tonAddress: string) => ({
    transactions: exchangeOrders(tonAddress),
    currencies: (currencyTo: string) => exchangeCurrencies(tonAddress, currencyTo),
  }),
};

const known = new WeakMap<QueryKey, About>();

/** What the table above says of the answer under a key. */
export function about(key: QueryKey): About {
  if (!known.has(key)) known.set(key, lookUpFamily(key));
  return known.get(key)!;
}

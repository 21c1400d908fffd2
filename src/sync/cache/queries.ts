type NetworkName = 'mainnet' | 'testnet';
/** Solana's test network has a name of its own. */
type SolanaNetworkName = 'mainnet' | 'devnet';

/**
 * The keys of all cached answers. A key also stands for every longer key that begins with it.
 *
 * TON addresses are in the friendly form of their network (`addressKey`), or no block refreshes the answer; Solana
 * addresses are in Base58. A missing value is written as "".
 */
export const queries = {
  /** What is known about one account. */
  account: (address: string) => ({
    all: ['account', address] as const,
    lite: ['account', address, 'lite'] as const,
    /** The account is a jetton wallet. */
    jettonWallet: ['account', address, 'jettonWallet'] as const,
    /** The account is a nominator pool. */
    stakingPool: {
      status: ['account', address, 'staking', 'status'] as const,
      params: ['account', address, 'staking', 'params'] as const,
    },
    oldWallets: ['account', address, 'oldWallets'] as const,
  }),

  /** `pool` without the test flag on either network. */
  stakingChart: (pool: string, period: string, nominator: string) =>
    ['staking', 'chart', pool, period, nominator] as const,
  stakingMember: (pool: string, member: string) => ['staking', 'member', pool, member] as const,
  stakingStatus: (network: NetworkName) => ['staking', 'status', network] as const,
  stakingLiquid: (pool: string) => ['staking', 'liquid', pool] as const,
  stakingLiquidMember: (pool: string, member: string) => ['staking', 'member', 'liquid', pool, member] as const,
  stakingLiquidUsdeMember: (minter: string, member: string) =>
    ['staking', 'member', 'liquid', 'usde', minter, member] as const,
  stakingAccountInfo: (address: string) => ['staking', 'accountInfo', address] as const,
  stakingApy: (network: NetworkName) => ['staking', 'apy', network] as const,
  stakingPoolApy: (pool: string) => ['staking', 'poolApy', pool] as const,
  usdeApy: (network: NetworkName) => ['staking', 'usdeApy', network] as const,
  usdeRate: (network: NetworkName) => ['staking', 'usdeRate', network] as const,

  /** Each filter that is a text or a list of texts adds one element, in the record's order. */
  transactionsV2: (address: string, isNuvela = false, filters: Record<string, unknown> = {}) => [
    'transactions',
    'v2',
    ...(isNuvela ? ['nuvela'] : []),
    address,
    ...Object.entries(filters).flatMap(([name, value]) => {
      if (Array.isArray(value)) return `${name}_${value.join(',')}`;
      return typeof value === 'string' ? `${name}_${value}` : [];
    }),
  ],
  /** TON and Solana history in one list. */
  transactionsV3: (tonAddress: string, solanaAddress: string) =>
    ['transactions', 'v3', tonAddress, solanaAddress] as const,
  /** `hash` in hex. */
  transactionStatus: (hash: string, network: NetworkName) => ['transactions', 'status', network, hash] as const,

  /** What the card service knows about one wallet. */
  nuvela: (address: string) => ({
    all: ['nuvela', address] as const,
    status: ['nuvela', address, 'status'] as const,
    cards: (kind: 'private' | 'public') => ['nuvela', address, 'cards', kind] as const,
    notifications: (cardId: string) => ['nuvela', address, 'events', cardId] as const,
    invite: ['nuvela', address, 'invite', 'v2'] as const,
    otp: ['nuvela-otp', address] as const,
    iban: ['nuvela', address, 'iban'] as const,
    profile: ['nuvela', address, 'profile'] as const,
  }),

  contractMetadata: (address: string) => ['contractMetadata', address] as const,
  contractInfo: (address: string) => ['contractInfo', address] as const,
  serviceAddress: (address: string) => ['serviceAddress', address] as const,

  chainConfig: (network: NetworkName) => ['config', network] as const,
  serverConfig: () => ['serverConfig'] as const,
  appConfig: (network: NetworkName) => ['appConfig', network] as const,
  appVersionsConfig: (network: NetworkName) => ['appVersionsConfig', network] as const,

  hintsFull: (owner: string) => ['hints', 'full', owner] as const,
  hintsExtra: (owner: string) => ['hints', 'extra', owner] as const,
  mintless: (owner: string) => ['mintless', owner] as const,
  jettons: {
    masterContent: (master: string) => ['jettons', 'master', master, 'content'] as const,
    address: (owner: string) => ({
      wallet: (master: string) => ['jettons', 'address', owner, 'master', master] as const,
      /** `jetton` is a master or one of its wallets. */
      walletPayload: (jetton: string) => ['jettons', 'address', owner, 'wallet', jetton, 'payload'] as const,
      transactions: (master: string) => ['jettons', 'address', owner, 'master', master, 'transactions'] as const,
    }),
    known: () => ['jettons', 'known'] as const,
    gaslessConfig: (network: NetworkName) => ['jettons', 'gaslessConfig', network] as const,
    rates: (master: string) => ['jettons', 'rates', master] as const,
  },

  tonPrice: () => ['tonPrice'] as const,
  /** Codes joined by ",". */
  rates: (tokens: string, currencies: string) => ['rates', tokens, currencies] as const,
  /** `id` is the market service's number. */
  tokenInfo: (id: string) => ['tokenInfo', id] as const,

  /** One synced value of a wallet. */
  cloud: (address: string, name: string) => ['cloud', address, name] as const,
  walletRequests: (address: string, isTestnet: boolean, kind?: string) =>
    [
      'wallet-requests',
      address,
      isTestnet,
      kind === 'pending-incoming' || kind === 'pending-outgoing' ? kind : 'all',
    ] as const,

  /** One web app, by its URL or its manifest's. */
  apps: (url: string) => ({
    manifest: ['apps', url, 'manifest'] as const,
    appData: ['apps', url, 'appData'] as const,
    stats: ['apps', url, 'stats'] as const,
  }),
  allowedDomains: () => ['protect', 'allowedDomains'] as const,
  banners: (language: string, version: string, build: string) => ['banners', language, version, build] as const,
  browserListings: (network: NetworkName) => ['browserListings', network] as const,
  nuvelaBrowserListings: (network: NetworkName) => ['browserListings', 'nuvela', network] as const,

  solanaAccount: (address: string, network: SolanaNetworkName) => ({
    all: ['solana', address, network] as const,
    wallet: ['solana', address, network, 'wallet'] as const,
    tokens: ['solana', address, network, 'tokens'] as const,
    transactions: ['solana', address, network, 'transactions'] as const,
    tokenTransactions: (mint: string) => ['solana', address, network, 'transactions', mint] as const,
    transactionStatus: (signature: string) => ['solana', address, network, 'transaction', signature] as const,
  }),
  /** `transaction` in Base64. */
  solanaTransactionFees: (network: NetworkName, transaction: string) =>
    ['solana', 'transactionFees', network, transaction] as const,

  /** Exchange orders of one wallet. */
  changelly: (tonAddress: string) => ({
    transactions: ['changelly', tonAddress, 'transactions'] as const,
    currencies: (currencyTo: string) => ['changelly', tonAddress, currencyTo, 'currencies'] as const,
  }),
};

type NetworkName = 'mainnet' | 'testnet';

/** The keys of all cached answers. A key also stands for every longer key that begins with it. */
export const queries = {
  /** What is known about one account, by its friendly address on its network. */
  account: (address: string) => ({
    all: ['account', address] as const,
  }),
  appConfig: (network: NetworkName) => ['appConfig', network] as const,
  appVersionsConfig: (network: NetworkName) => ['appVersionsConfig', network] as const,
  serverConfig: () => ['serverConfig'] as const,
  /** One synced value of a wallet. */
  cloud: (address: string, name: string) => ['cloud', address, name] as const,
  /** What the card service knows about one wallet, by its friendly address. */
  nuvela: (address: string) => ({
    all: ['nuvela', address] as const,
    status: ['nuvela', address, 'status'] as const,
    cards: (kind: 'private' | 'public') => ['nuvela', address, 'cards', kind] as const,
    iban: ['nuvela', address, 'iban'] as const,
  }),
};

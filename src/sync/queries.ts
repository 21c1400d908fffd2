type NetworkName = 'mainnet' | 'testnet';

/** The keys of all cached answers. A key also stands for every longer key that begins with it. */
export const queries = {
  appConfig: (network: NetworkName) => ['appConfig', network] as const,
  appVersionsConfig: (network: NetworkName) => ['appVersionsConfig', network] as const,
  serverConfig: () => ['serverConfig'] as const,
  /** One synced value of a wallet. */
  cloud: (address: string, name: string) => ['cloud', address, name] as const,
};

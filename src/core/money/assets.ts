/** The assets the app deals in, by the tickers of the exchange. */
export const Currency = {
  UsdTon: 'usdton',
  Ton: 'ton',
  Sol: 'sol',
  UsdcSol: 'usdcsol',
  Btc: 'btc',
} as const;
export type Currency = (typeof Currency)[keyof typeof Currency];

/** The kinds of rows in lists from which an asset is picked. */
export const AssetType = {
  TON: 'ton',
  /** An account of the card service. */
  NUVELA: 'nuvela',
  /** USDT on TON. */
  SPECIAL: 'special',
  /** Opens the list of all other tokens. */
  OTHERCOINS: 'otherCoins',
  SOLANA: 'solana',
  SOLANA_TOKEN: 'solana-token',
} as const;
export type AssetType = (typeof AssetType)[keyof typeof AssetType];

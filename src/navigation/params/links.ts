interface AssetContent {
  icon: string | null;
  name: string;
}

export interface ReceiveParams {
  /** Friendly address; the selected account's when absent. */
  addr?: string;
  /** A jetton by its master, or an account of the card service. TON when absent. */
  asset?: { address: string; content: AssetContent; nuvela?: unknown } | null;
  type?: 'ton';
}

export interface SolanaReceiveParams {
  addr: string;
  /** SOL when absent. */
  asset?: { mint: string; content: AssetContent };
}

export interface ReceiveAssetsParams {
  title?: string;
}

export interface ScannerParams {
  callback: (text: string) => void;
}

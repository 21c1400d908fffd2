import type { DepositAccount } from './card';

interface AssetContent {
  icon: string | null;
  name: string;
}

/** A jetton by its master, or an account of the card service. */
export interface ReceivedAsset {
  address: string;
  content: AssetContent;
  nuvela?: DepositAccount;
}

export interface ReceiveParams {
  /** Friendly address; the selected account's when absent. */
  addr?: string;
  /** TON when absent. */
  asset?: ReceivedAsset | null;
  type?: 'ton';
}

export interface SolanaReceiveParams {
  addr: string;
  /** SOL when absent. */
  asset?: { mint: string; content: AssetContent };
}

export interface ReceiveAssetsParams {
  title?: string;
  /** Gets the choice, null for TON, in place of the receive screen. */
  assetCallback?: (asset: ReceivedAsset | null) => void;
}

export interface ScannerParams {
  callback: (text: string) => void;
}

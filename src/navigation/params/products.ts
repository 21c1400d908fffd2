/*
 * Parameters of the asset lists and of the wallet screens of one asset; a pick goes back to the
 * caller through a callback, as a `SelectedAsset` or a `ReceivedAsset`.
 */
import type { Address } from '@/ton/address';
import type { ReceivedAsset } from './links';

export interface AssetsParams {
  target?: string;
  /**
   * May be called with no argument, whereas `assetCallback` has to be given null instead.
   */
  simpleTransferAssetCallback?: (asset?: SelectedAsset) => void;
  assetCallback?: (asset: ReceivedAsset | null) => void;
  selectedAsset?: SelectedAsset | null;
  viewType?: 'transfer' | 'receive' | 'default';
  includeNuvela?: boolean;
  isLedger?: boolean;
  hideSelection?: boolean;
  isSolana?: boolean;
}

export type SelectedAsset =
  | { type: 'address'; address: Address }
  | { type: 'jetton'; master?: Address; wallet?: Address }
  | { type: 'extraCurrency'; id: number }
  | { type: 'solana' }
  | { type: 'solana-token'; address: string };

export interface TonWalletParams {
  owner: string;
}

export interface JettonWalletParams {
  owner: string;
  master: string;
  wallet?: string;
  /** Picks the route. */
  isLedger?: boolean;
}

import type { SelectedAsset } from '@/navigation/params/products';
import type { JettonViewModel } from '@/sync/jettons/useJetton';

/** What the amount section of the send screen shows and does. */
export interface AmountState {
  /** Neither the amount nor the asset is the user's choice. */
  isFixed: boolean;
  /** The field's text. */
  amount: string;
  setAmount: (update: (previous: string) => string) => void;
  amountError?: string;
  /** The amount's worth in the user's currency. */
  priceText?: string;
  /** In the asset's smallest units. Undefined until it is known. */
  balance: bigint | undefined;
  onAddAll: () => void;

  /** Null means TON. */
  selectedAsset: SelectedAsset | null;
  onAssetSelected: (asset?: SelectedAsset) => void;
  /** Undefined while the asset's record isn't there. */
  symbol: string | undefined;
  decimals: number;
  logoURI?: string;
  jetton?: JettonViewModel | null;
  isSCAM?: boolean;

  /** The recipient takes only another asset, which `nuvelaTargetSymbol` names. */
  shouldChangeJetton: boolean;
  nuvelaTargetSymbol?: string;
  onChangeJetton: () => void;
}

/** `target` is the recipient that the comment was filled in for. It is not left to go with a payment to another one. */
export type SetComment = (text: string, target?: string) => void;

/** What the send screen needs of a chain. */
export interface SendState {
  amountState: AmountState;
  commentString: string;
  setComment: SetComment;
  continueDisabled: boolean;
  /** Something that the payment needs hasn't been read yet. */
  continueLoading?: boolean;
  /** Checks what was entered and opens the confirmation. */
  doSend: () => Promise<void>;
}

import type { ScreenAccount } from '@/core/appState/useScreenAccount';
import type { Network } from '@/core/network';
import type { Order, OrderMessage } from '@/navigation/params/transfer';
import type { ChainConfig } from '@/sync/chain/chainConfig';
import type { SigningState } from '@/sync/transfers/signingState';
import type { Address } from '@/ton/address';
import type { JettonTransfer, PaidMessage } from '@/ton/contracts/jettonTransfer';
import type { ExtraCurrency } from '@/ton/tlb/currency';
import type { TokenAmount } from '@/ui/format/amountTexts';
import type { BuiltTransfer, TransferDraft } from '../../data/buildTransfer';

/** A destination as the confirmation shows it. */
export interface TransferTarget {
  address: Address;
  /** Both as its text has them. */
  bounceable: boolean;
  isTestOnly: boolean;
  /** In nanotons. */
  balance: bigint;
  active: boolean;
  /** The name that it was resolved from. */
  domain?: string;
  /** It is the sender's own wallet of this jetton, or an NFT that belongs to the sender. */
  jetton?: Pick<LoadedToken, 'master' | 'content' | 'isNft' | 'name'>;
}

/** `value` is in nanotons, or with "gasless" the relay's commission in base units of the jetton. */
export interface TransferFees {
  type: 'ton' | 'gasless';
  value: bigint;
}

/** Tokens that a message takes from the sender. `amount` is what arrives, after a relay has had its share. */
export interface LoadedToken extends TokenAmount {
  /** As the order asks for it, if that is how they leave. */
  transfer?: JettonTransfer;
  /** The sender's jetton wallet, and what it holds. */
  wallet: Address;
  balance: bigint;
  /** It is no jetton but the contract that is called. */
  isNft?: boolean;
  /** Of the NFT: its domain, or for one that leaves what the service calls it. */
  name?: string;
}

/** All that one receiver gets by a message. */
export interface Gain {
  target: TransferTarget;
  /** Nanotons. */
  coins: bigint;
  /** Tokens, or an NFT. */
  token?: LoadedToken;
  extraCurrency?: ExtraCurrency;
  /** What they are told with it. */
  comment?: string;
  /** Whom a contract that nobody vouches for is told to pass the coins on to. */
  meantFor?: Address;
}

/** Its `payload` is the body that is signed, also where the order had only a text. */
export interface LoadedOrderMessage extends OrderMessage {
  /** Where it goes itself. */
  addr: TransferTarget;
  bounce: boolean;
  token: LoadedToken | null;
  /** Who may get something by it. `gainsOf` says who does. */
  parties: Pick<PaidMessage<TransferTarget>, 'target' | 'asks'>;
}

export interface TransferRequest {
  /** It pays, whichever is selected by then. */
  account: ScreenAccount;
  network: Network;
  order: Order;
  text?: string | null;
  /** The recipient takes no less than the order's amount. */
  isExact?: boolean;
  /** A hardware wallet's own way to write the order. */
  build?: LoadedTransfer['build'];
}

/** An order with all that is needed to show, check and sign it. */
export interface LoadedTransfer extends TransferRequest {
  /** At least one. */
  messages: LoadedOrderMessage[];
  /** The transfer as the wallet writes it, without a signature: for its fee. */
  build(state: Pick<SigningState, 'seqno' | 'now'>): BuiltTransfer;
  /** What is signed: those messages, or the relay's in their place. */
  draft: TransferDraft;
  fees: TransferFees;
  config: ChainConfig;
  /** Tells whom the maker advises against paying. Absent while no list has ever been read. */
  isRestricted?: (address: Address) => boolean;
  /** Of the wallet, when the order was loaded. */
  state: SigningState;
}

import type { LedgerOrderPayload } from '@/ledger/payload';
import type { SolanaOrder } from '@/solana/order';
import type { Address } from '@/ton/address';
import type { Cell } from '@/ton/cell/Cell';

/** The web app that asked for a transfer. */
export interface OrderApp {
  title: string;
  /** Host of its address. */
  domain: string;
  url: string;
}

export interface OrderMessage {
  /** Address text whose bounceable flag is the one to send with. */
  target: string;
  /** In nanotons; 0 with `amountAll`. */
  amount: bigint;
  /** Send the whole remaining balance. */
  amountAll: boolean;
  payload: Cell | null;
  stateInit: Cell | null;
  /** Smallest units by id of the extra currency. */
  extraCurrency?: Record<number, bigint>;
}

/**
 * Marks the payment of a bill: it is sent to the last unit or not at all, and the user can't change its asset or amount.
 * Asked again just before it is posted. False once the bill has been paid another way.
 */
export type IsDue = () => boolean | Promise<boolean>;

/** What a software wallet is asked to send. */
export interface Order {
  type: 'order';
  messages: OrderMessage[];
  /** The name that the first target came from. */
  domain?: string;
  /** Whom the tokens are for was written as an address of testnet. Their body has no room for that. */
  isTestOnly?: boolean;
  app?: OrderApp;
  /** Unix seconds. */
  validUntil?: number;
  /** The master of the tokens that the user has chosen to send. Only a server says where the wallet has them. */
  tokenMaster?: Address;
}

/** What a hardware wallet is asked to send: always one message. */
export interface LedgerOrder {
  type: 'ledger';
  target: string;
  domain?: string;
  isTestOnly?: boolean;
  amount: bigint;
  amountAll: boolean;
  payload: LedgerOrderPayload | null;
  stateInit: Cell | null;
  app?: OrderApp;
  /** Unix seconds. */
  validUntil?: number;
  tokenMaster?: Address;
}

/** Hears the outcome once: true with the signed transfer, or false. */
export type TransferCallback = (ok: boolean, result: Cell | null) => void;

/** Stands in both the form and the confirmation of a payment. */
export interface AskedByLink {
  /** The link that was tapped for it, or the code. When that comes again, its screens are found by this. */
  link?: string;
}

export interface TransferParams extends AskedByLink {
  order: Order;
  text?: string | null;
  callback?: TransferCallback | null;
  /** Hears the whole external message just before it is posted. Of several tries, the callback names the body that was sent. */
  onSigned?: (message: Cell, body: Cell) => void;
  isDue?: IsDue;
  /** How many screens to close after a success. Without it the stack returns to its root. */
  back?: number;
  useGasless?: boolean;
  /** The recipient takes no less than the order's amount. */
  isExact?: boolean;
  source?: { type: 'tonconnect'; returnStrategy?: string | null };
}

export interface LedgerSignTransferParams extends AskedByLink {
  order: LedgerOrder;
  /** Shown as the transfer's message, and always the wallet's own words: nothing warns of a stranger's. */
  text: string | null;
  callback?: TransferCallback | null;
  onSigned?: TransferParams['onSigned'];
  isDue?: IsDue;
}

export type TransferAsset =
  | { type: 'jetton'; master?: Address; wallet?: Address }
  | { type: 'extraCurrency'; id: number }
  | { type: 'address'; address: Address };

export type Blockchain = 'ton' | 'solana';

export interface SimpleTransferParams extends AskedByLink {
  target?: string | null;
  /** In nanotons. With `unknownDecimals`, smallest units of the asset times 10^9. */
  amount?: bigint | null;
  unknownDecimals?: boolean;
  /** Somebody asks for that amount, and the fee comes on top unless the user changes it. */
  isBill?: boolean;
  comment?: string | null;
  /** Null means TON. */
  asset?: TransferAsset | null;
  stateInit?: Cell | null;
  payload?: Cell | null;
  feeAmount?: bigint | null;
  forwardAmount?: bigint | null;
  domain?: string;
  app?: OrderApp;
  validUntil?: number;
  callback?: TransferCallback | null;
  isDue?: IsDue;
  back?: number;
  blockchain?: 'ton';
}

export interface SolanaSimpleTransferParams extends AskedByLink {
  target?: string;
  /** In units of 10^-9, whatever the token's decimals. */
  amount?: string | bigint;
  /** Mint of the token; SOL when absent. */
  token?: string;
  comment?: string;
  /** These go with a payment to `target` alone. */
  reference?: SolanaOrder['reference'];
  app?: SolanaOrder['app'];
  isTokenAccount?: SolanaOrder['isTokenAccount'];
  /** Unix seconds. */
  validUntil?: number;
  callback?: (ok: boolean, signature: string | null) => void;
  isDue?: IsDue;
  blockchain?: 'solana';
}

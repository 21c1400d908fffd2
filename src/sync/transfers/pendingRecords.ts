import { abs } from '@/core/money/amounts';
import type { ParsedSolanaInstruction } from '@/solana/instructions/parseInstructions';
import type { Address } from '@/ton/address';
import type { Cell } from '@/ton/cell/Cell';
import type { ExtraCurrency } from '@/ton/tlb/currency';

export const PendingTransactionStatus = { Pending: 'pending', Sent: 'sent', TimedOut: 'timed-out' } as const;
export type PendingTransactionStatus = (typeof PendingTransactionStatus)[keyof typeof PendingTransactionStatus];

/** What the records of both chains have in common. */
export interface PendingRecord {
  status: PendingTransactionStatus;
  /** It came to nothing, and the user has yet to read that. Until then the record stays, to be sent again. */
  isUnread?: boolean;
  /** It was given up, and can still land. */
  mayLand?: boolean;
  /** No node could tell what became of it. Its status is "timed-out". */
  isUnclear?: boolean;
  /** It ended a while ago. The history alone shows it on, until it has the entry. */
  isPast?: boolean;
}

/** What a record keeps of the jetton that was sent. */
export interface PendingJetton {
  master: Address;
  /** The sender's jetton wallet. */
  wallet: Address;
  symbol: string;
  decimals: number | null;
}

/** An amount of a jetton, or a number of NFTs. Then `master` is the first of them. */
export interface PendingTokens extends Omit<PendingJetton, 'wallet'> {
  amount: bigint;
}

export type PendingTransactionBody =
  | { type: 'comment'; comment: string; extraCurrency?: ExtraCurrency }
  | {
      type: 'token';
      jetton: PendingJetton;
      /** Who gets the tokens. */
      target: Address;
      bounceable?: boolean;
      /** Base units of the jetton. */
      amount: bigint;
      /** Nanotons that others get beside them. */
      coins?: bigint;
      comment: string | null;
      extraCurrency?: ExtraCurrency;
    }
  | { type: 'payload'; cell: Cell; stateInit?: Cell | null; extraCurrency?: ExtraCurrency }
  | { type: 'extra-currency'; extraCurrency: ExtraCurrency }
  | {
      /** An earlier version has kept nothing of it. */
      type: 'batch';
      /** One for each jetton and one for all NFTs. Several may have one symbol. */
      tokens?: PendingTokens[];
      /** Nanotons that others get. */
      coins?: bigint;
      extraCurrency?: ExtraCurrency;
    };

/** A TON transfer that has been signed, until the history shows it. */
export interface PendingTransaction extends PendingRecord {
  /** `hash` in hex. A later transfer may have the same sequence number, and both have to be seen. */
  id: string;
  /** Nanotons; with "gasless", base units of the jetton that pays the relay. */
  fees: bigint | { type: 'ton' | 'gasless'; value: bigint };
  /** Minus the nanotons that leave the wallet. Never a token amount. */
  amount: bigint;
  /** The recipient as shown; null for a batch. */
  address: Address | null;
  bounceable?: boolean;
  /** Where the message itself goes: for tokens, the sender's jetton wallet. Absent for a batch. */
  messageTarget?: Address;
  seqno: number;
  /** The block at which the sequence number was read. */
  blockSeqno?: number;
  /** Null for a plain transfer. */
  body: PendingTransactionBody | null;
  /** The message had more than `body` keeps, so it can't be sent again from this. */
  isIncomplete?: boolean;
  /** Unix seconds. */
  time: number;
  /** Of the external message. */
  hash: Uint8Array;
  /** Logical time of the wallet's transaction, once it is known to be sent. */
  lt?: bigint;
  /** `body` and `amount` are those of all messages, also of those that haven't left. */
  messageCount?: number;
  missing?: number;
}

/** A row or a notice names no more of a batch's tokens: there may be hundreds. */
export const FEW_TOKENS = 3;

/** What a transfer is named by, beside extra currencies. The gas of tokens is no part of it. */
export function amountsOf({ amount, body }: Pick<PendingTransaction, 'amount' | 'body'>): {
  tokens: PendingTokens[];
  coins: bigint;
} {
  if (body?.type === 'token') return { tokens: [{ ...body.jetton, amount: body.amount }], coins: body.coins ?? 0n };
  const { tokens = [], coins = abs(amount) } = body?.type === 'batch' ? body : {};
  return { tokens, coins };
}

/** An order of the app's own, or what somebody else has built. */
export type SolanaTransferContent =
  | {
      type: 'tx';
      tx: {
        /** Lamports, or base units of the token. */
        amount: bigint;
        /** Null for SOL. */
        token: { mint: string; symbol: string; decimals: number } | null;
        target: string;
        comment?: string | null;
        sender?: string;
        tokenAccount?: string | null;
      };
    }
  | { type: 'instructions'; instructions: ParsedSolanaInstruction[] };

export type PendingSolanaTransaction = SolanaTransferContent &
  PendingRecord & {
    /** The first signature, in Base58. */
    id: string;
    /** Unix seconds. */
    time: number;
    /** It has landed with an error. Its status is "timed-out" then. */
    hasFailed?: boolean;
    lastBlockHash?: { blockhash: string; lastValidBlockHeight: number };
  };

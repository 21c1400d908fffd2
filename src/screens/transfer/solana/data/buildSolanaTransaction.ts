import { t } from '@/i18n/t';
import { MAX_TRANSACTION_BYTES, type SolanaOrder, type WireTransaction } from '@/solana/order';
import type { Blockhash } from '@/solana/rpc';
import {
  associatedTokenAddress,
  isGivenAway,
  mintOfTokenAccount,
  TOKEN_2022_PROGRAM,
  TOKEN_PROGRAM,
  tokensIn,
} from '@/solana/tokenAccounts';
import type { KeyPair } from '@/ton/keys/sign';
import { provideTokenAccount, tokenAccountCost } from './provideTokenAccount';
import { refuseUnread } from './refuseUnread';
import { SendSolanaTransactionError } from './solanaErrors';
import { accountAt, fetchKit, latestBlockhash, type SolanaNodes } from './withFallback';

/** It has the length of a block hash, for a transaction that is only measured. */
const ANY_BLOCKHASH = '11111111111111111111111111111111';

export interface BuildRequest {
  order: SolanaOrder;
  sender: string;
  solanaClients: SolanaNodes;
  /** With it, the recipient's token account is made on chain if it is missing, at the sender's cost. */
  keyPair?: KeyPair;
  /** As `Signer` has it. */
  agreedRent?: bigint;
  /** Nothing more is made once it aborts. */
  signal?: AbortSignal;
}

export interface BuiltTransaction {
  /** Unsigned. */
  transaction: WireTransaction;
  lastBlockHash: Blockhash;
  /** The target is itself a token account. */
  isATA: boolean;
  /** What the sender pays for the recipient's token account, in lamports. 0 for one that was there. */
  accountCost: bigint;
}

/** The transaction that carries out an order. Raises before anything is paid for one that can't succeed. */
export async function buildSolanaTransaction(request: BuildRequest): Promise<BuiltTransaction> {
  const { order, sender, solanaClients: nodes, keyPair, agreedRent, signal } = request;
  const { target, token } = order;
  const kit = await fetchKit();
  const isATA = await isPublicKeyATA(target, token?.mint, nodes);
  const plan = {
    ...order,
    sender,
    source: token ? associatedTokenAddress(sender, token.mint) : undefined,
    destination: token && !isATA ? associatedTokenAddress(target, token.mint) : target,
  };
  if (kit.compileTransfer(plan, ANY_BLOCKHASH).length > MAX_TRANSACTION_BYTES) {
    throw new SendSolanaTransactionError(t('transfer.solana.error.transactionTooLarge'));
  }

  let accountCost = 0n;
  if (token && plan.source) {
    const held = tokensIn(await accountAt(plan.source, nodes));
    if (held?.owner !== sender || held.tokens < order.amount) throw await lackOf(token.mint, nodes);
    const account = { payer: sender, account: plan.destination, owner: target, mint: token.mint };
    if (!isATA) accountCost = await tokenAccountCost(account, nodes);
    refuseUnread(accountCost, agreedRent);
    if (accountCost && keyPair) await provideTokenAccount(kit, account, plan, { nodes, keyPair, signal });
  }
  // Last of all: making an account takes a good part of a block hash's life.
  const lastBlockHash = await latestBlockhash(nodes);
  return { transaction: kit.compileTransfer(plan, lastBlockHash.blockhash), lastBlockHash, isATA, accountCost };
}

/** Tokens of the newer program may be there: they lie elsewhere, and aren't sent from here. */
async function lackOf(mint: string, nodes: SolanaNodes): Promise<SendSolanaTransactionError> {
  const isNewer = (await accountAt(mint, nodes))?.owner === TOKEN_2022_PROGRAM;
  return new SendSolanaTransactionError(
    t(`transfer.solana.error.${isNewer ? 'unsupportedToken' : 'insufficientTokenFunds'}`),
  );
}

/**
 * Raises for a program and a mint, which keep what they get for ever, for an account of anything but what is sent, and for SOL
 * to a wallet that was given away.
 */
async function isPublicKeyATA(address: string, mint: string | undefined, nodes: SolanaNodes): Promise<boolean> {
  const account = await accountAt(address, nodes);
  const isOfTokens = account?.owner === TOKEN_PROGRAM || account?.owner === TOKEN_2022_PROGRAM;
  const isLost = !!account && !mint && isGivenAway(address, account);
  if (!account?.isProgram && !isOfTokens && !isLost) return false;
  if (mint && mintOfTokenAccount(account) === mint) return true;
  throw new SendSolanaTransactionError(t('transfer.error.invalidAddress'));
}

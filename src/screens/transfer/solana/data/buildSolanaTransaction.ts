import { t } from '@/i18n/t';
import { MAX_TRANSACTION_BYTES, SIGNATURE_FEE, type SolanaOrder, type WireTransaction } from '@/solana/order';
import type { Blockhash } from '@/solana/rpc';
import {
  associatedTokenAddress,
  isGivenAway,
  mintOfTokenAccount,
  TOKEN_2022_PROGRAM,
  TOKEN_ACCOUNT_BYTES,
  TOKEN_PROGRAM,
  tokensIn,
} from '@/solana/tokenAccounts';
import { payerShortfall } from './payerShortfall';
import { SendSolanaTransactionError } from './solanaErrors';
import { accountAt, fetchKit, latestBlockhash, rentFor, type SolanaNodes } from './withFallback';

export interface BuildRequest {
  order: SolanaOrder;
  sender: string;
  solanaClients: SolanaNodes;
}

export interface BuiltTransaction {
  /** Unsigned. */
  transaction: WireTransaction;
  lastBlockHash: Blockhash;
  /** The target is itself a token account. */
  isATA: boolean;
  /** The rent of the recipient's token account, in lamports, which the transaction makes. 0 for one that is there. */
  accountCost: bigint;
}

/** The transaction that carries out an order. Raises for one that can't succeed. */
export async function buildSolanaTransaction(request: BuildRequest): Promise<BuiltTransaction> {
  const { order, sender, solanaClients: nodes } = request;
  const { target, token } = order;
  const kit = await fetchKit();
  const isATA = await isPublicKeyATA(target, token?.mint, nodes);
  const tokens = token && { ...token, source: associatedTokenAddress(sender, token.mint) };
  const destination = token && !isATA ? associatedTokenAddress(target, token.mint) : target;

  let accountCost = 0n;
  if (tokens) {
    const held = tokensIn(await accountAt(tokens.source, nodes));
    if (held?.owner !== sender || held.tokens < order.amount) throw await lackOf(tokens.mint, nodes);
    if (!isATA) accountCost = await costOf(destination, target, nodes);
    const shortfall = await payerShortfall(sender, accountCost + SIGNATURE_FEE, nodes);
    if (shortfall) throw shortfall;
  }
  const newOwner = accountCost > 0n ? target : undefined;
  const lastBlockHash = await latestBlockhash(nodes);
  const plan = { ...order, token: tokens, sender, destination, newOwner };
  const transaction = kit.compileTransfer(plan, lastBlockHash.blockhash);
  if (transaction.length > MAX_TRANSACTION_BYTES) {
    throw new SendSolanaTransactionError(t('transfer.solana.error.transactionTooLarge'));
  }
  return { transaction, lastBlockHash, isATA, accountCost };
}

/** What it takes to make an owner's token account, in lamports: 0 if it is there. Raises when it belongs to somebody else by now. */
async function costOf(account: string, owner: string, nodes: SolanaNodes): Promise<bigint> {
  const there = tokensIn(await accountAt(account, nodes));
  if (there && there.owner !== owner) throw new SendSolanaTransactionError(t('transfer.error.invalidAddress'));
  return there ? 0n : rentFor(TOKEN_ACCOUNT_BYTES, nodes);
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

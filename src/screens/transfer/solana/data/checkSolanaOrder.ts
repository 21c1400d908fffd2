import { t } from '@/i18n/t';
import { SIGNATURE_FEE, type SolanaOrder } from '@/solana/order';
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
import { accountAt, rentFor, type SolanaNodes } from './withFallback';

export interface BuildRequest {
  order: SolanaOrder;
  sender: string;
  solanaClients: SolanaNodes;
}

export interface CheckedOrder {
  /** With the sender's account of it. Null for SOL. */
  token: (NonNullable<SolanaOrder['token']> & { source: string }) | null;
  /** The account that gets the money. */
  destination: string;
  /** The target is itself a token account. */
  isATA: boolean;
  /** The rent of the recipient's token account, in lamports, which the transaction makes. 0 for one that is there. */
  accountCost: bigint;
}

/**
 * Raises for a payment of the wallet's own that must not be made, in the words that the user reads. Every road asks it: the
 * form at "Continue", the confirmation of whatever a link, a code or "Send again" has opened, and whoever signs.
 */
export async function checkSolanaOrder({ order, sender, solanaClients: nodes }: BuildRequest): Promise<CheckedOrder> {
  const { target, token } = order;
  const isATA = await isPublicKeyATA(target, token?.mint, nodes);
  // It would pay another account than the last time, maybe one that nobody has a key for.
  if ((order.isTokenAccount ?? isATA) !== isATA)
    throw new SendSolanaTransactionError(t('transfer.error.invalidAddress'));
  if (!token) return { token, destination: target, isATA, accountCost: 0n };

  const source = associatedTokenAddress(sender, token.mint);
  const destination = isATA ? target : associatedTokenAddress(target, token.mint);
  const held = tokensIn(await accountAt(source, nodes));
  if (held?.owner !== sender || held.tokens < order.amount) throw await lackOf(token.mint, nodes);
  const accountCost = isATA ? 0n : await costOf(destination, target, nodes);
  const shortfall = await payerShortfall(sender, accountCost + SIGNATURE_FEE, nodes);
  if (shortfall) throw shortfall;
  return { token: { ...token, source }, destination, isATA, accountCost };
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

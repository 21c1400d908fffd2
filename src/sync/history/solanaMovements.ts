import { scalePrice } from '@/core/money/amounts';
import { isSolanaAddress } from '@/solana/address';
import { MEMO_PROGRAM, readMemo } from '@/solana/memo';
import { referencesIn } from '@/solana/references';
import { associatedTokenAddress, TOKEN_2022_PROGRAM, TOKEN_PROGRAM } from '@/solana/tokenAccounts';
import { guardedSolanaTokens, isUsdcMint, WRAPPED_SOL } from '../jettons/solanaTokens';
import type { SolanaTransaction, SolanaTransfer } from './transactionRecords';

/** One transfer of a transaction, as the owner of a wallet sees it. */
export interface Movement {
  transfer: SolanaTransfer;
  kind: 'in' | 'out';
  from: string;
  to: string;
  /** The other party. */
  address: string;
  /** With nine decimals, whatever the token's. */
  amount: bigint;
  /** Absent for SOL. */
  mint?: string;
  /** Whether the account that was paid still has it. */
  isKept: boolean;
}

/** What a list shows of a transaction. The history of both chains is "joint". */
export type MovementType = SolanaTransfer['type'] | 'joint';

export function movementOf(transfer: SolanaTransfer, transaction: SolanaTransaction, owner: string): Movement {
  const sides = (from: string, to: string, isIncoming = from !== owner) =>
    ({ transfer, from, to, kind: isIncoming ? 'in' : 'out', address: isIncoming ? from : to }) as const;
  const isKept = keepsPayment(transfer, transaction);

  if (transfer.type === 'native') {
    const { fromUserAccount, toUserAccount, amount } = transfer.data;
    return { ...sides(fromUserAccount, toUserAccount), amount: BigInt(amount), isKept };
  }
  const { fromUserAccount, fromTokenAccount, toTokenAccount, tokenAmount, mint } = transfer.data;
  const changes = transaction.accountData.flatMap(({ tokenBalanceChanges }) => tokenBalanceChanges);
  // An account that gives as much as it gets has no change, but is a source.
  const receiver =
    changes.find(({ tokenAccount }) => tokenAccount === toTokenAccount)?.userAccount ??
    transaction.tokenTransfers.find((one) => one.fromTokenAccount === toTokenAccount)?.fromUserAccount;
  /** `named` is the account's owner on record, by the end of the transaction. */
  const holderOf = (account: string, named = '') => {
    // Anybody can have tokens pass through an account, and then make it over to the wallet.
    const mayBeGiven = named === owner && transaction.feePayer !== owner;
    if (named && !mayBeGiven) return named;
    return isAccountOf(owner, account, mint) ? owner : account;
  };
  // Anybody can mint worthless tokens and send them in truth: those aren't worth the time that the look takes.
  const to = receiver && !guardedSolanaTokens.has(mint) ? receiver : holderOf(toTokenAccount, receiver);
  const parties =
    transaction.type === 'TOKEN_MINT' && !fromUserAccount && !fromTokenAccount
      ? sides(transaction.feePayer, to, to === owner || transaction.feePayer !== owner)
      : sides(fromTokenAccount ? holderOf(fromTokenAccount, fromUserAccount) : fromUserAccount, to);
  const movement = { ...parties, amount: scalePrice(tokenAmount, 9), mint, isKept };
  if (movement.kind === 'in') return movement;
  // Whoever pays this owner again has to reach the same account.
  const isTokenAccount = isAccountOf(owner, to, mint) || changes.some(({ tokenAccount }) => tokenAccount === to);
  const isWallet =
    !isTokenAccount &&
    [TOKEN_PROGRAM, TOKEN_2022_PROGRAM].some((program) => isAccountOf(to, toTokenAccount, mint, program));
  return isWallet ? movement : { ...movement, to: toTokenAccount, address: toTokenAccount };
}

/** What the owner wrote with a payment. Somebody else's words would read like the owner's own. */
export const commentOf = ({ feePayer, instructions = [] }: SolanaTransaction, owner: string): string =>
  feePayer === owner
    ? instructions.flatMap((one) => (one.programId === MEMO_PROGRAM ? readMemo(one.data) : [])).join('\n')
    : '';

/** By these the shop whose bill it was finds a payment. */
export function referencesOf({ transfer }: Movement, { instructions = [] }: SolanaTransaction): string[] {
  const to = accountPaidBy(transfer);
  return instructions.flatMap((one) =>
    one.programId !== MEMO_PROGRAM && one.accounts.includes(to) ? referencesIn(one) : [],
  );
}

/** The one account that nobody can give to a wallet: it is derived from the owner. */
const isAccountOf = (owner: string, account: string, mint: string, program?: string) =>
  [owner, mint].every(isSolanaAddress) && account === associatedTokenAddress(owner, mint, program);

const accountPaidBy = ({ type, data }: SolanaTransfer) =>
  type === 'native' ? data.toUserAccount : data.toTokenAccount;

/** How many lamports go to an account. */
const sumTo = (account: string | undefined, transfers: SolanaTransaction['nativeTransfers']) =>
  transfers.reduce((sum, { toUserAccount, amount }) => sum + (toUserAccount === account ? amount : 0), 0);

/**
 * Whether the account that was paid still has it. A site may open one for a single transaction, and its key is gone with the
 * page.
 */
function keepsPayment(transfer: SolanaTransfer, transaction: SolanaTransaction): boolean {
  const { accountData, nativeTransfers, transactionError } = transaction;
  const account = accountPaidBy(transfer);
  const gain = accountData.find((one) => one.account === account)?.nativeBalanceChange;
  const isToSelf = transfer.type === 'native' && transfer.data.fromUserAccount === account;
  if (gain === undefined || isToSelf) return true;
  // Nobody has what failed to come. Only where tokens have a part can it have been meant for such an account.
  if (transactionError !== null && !accountData.some((one) => one.account === TOKEN_PROGRAM)) return true;
  return sumTo(account, nativeTransfers) > 0 ? gain > 0 : gain >= 0;
}

/** In lamports. No token account needs more. */
const MOST_RENT = 2_100_000;

/**
 * Whether SOL only pays for the account in which the transaction's tokens arrive: all that goes there counts, or a site could
 * take more in small parts. Wrapped SOL is itself what arrives there.
 */
function isRent(
  { toUserAccount: account }: SolanaTransaction['nativeTransfers'][number],
  { nativeTransfers, tokenTransfers }: SolanaTransaction,
): boolean {
  return (
    sumTo(account, nativeTransfers) <= MOST_RENT &&
    tokenTransfers.some(({ toTokenAccount, mint }) => toTokenAccount === account && mint !== WRAPPED_SOL)
  );
}

/** Whether wrapped SOL leaves an account that has just been given as much: the list shows that already. */
function isPassedOn({ transfer, mint }: Movement, { nativeTransfers, tokenTransfers }: SolanaTransaction): boolean {
  if (transfer.type === 'native' || mint !== WRAPPED_SOL) return false;
  const account = transfer.data.fromTokenAccount;
  const parts = tokenTransfers.filter(({ fromTokenAccount }) => fromTokenAccount === account);
  const spent = parts.reduce((sum, { tokenAmount }) => sum + scalePrice(tokenAmount, 9), 0n);
  return spent <= sumTo(account, nativeTransfers);
}

/** Tokens that arrive don't show among SOL and TON, but for USDC: anybody can send any. */
function isShown(movement: Movement, transaction: SolanaTransaction, type: MovementType): boolean {
  const { transfer, kind, mint } = movement;
  if (type !== 'joint') return transfer.type === type;
  return !mint || isUsdcMint(mint) || (kind === 'out' && !isPassedOn(movement, transaction));
}

/**
 * Those that the owner takes part in; with a type, those that such a list shows. The rent of a token account is a fee, and none
 * of them. Nor is what somebody else has had fail: that takes nobody's consent, and may name any payment out of this wallet.
 */
export function movementsOf(transaction: SolanaTransaction, owner: string, type?: MovementType): Movement[] {
  if (transaction.transactionError !== null && transaction.feePayer !== owner) return [];
  const transfers: SolanaTransfer[] = [
    ...transaction.nativeTransfers
      .filter((data) => !isRent(data, transaction))
      .map((data) => ({ type: 'native', data }) as const),
    ...transaction.tokenTransfers.map((data) => ({ type: 'token', data }) as const),
  ];
  return transfers
    .map((transfer) => movementOf(transfer, transaction, owner))
    .filter((movement) => movement.from === owner || movement.to === owner)
    .filter((movement) => !type || isShown(movement, transaction, type));
}

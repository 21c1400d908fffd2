import { realClock } from '@/core/calls/backoff';
import { t } from '@/i18n/t';
import type { Kit } from '@/solana/loadKit';
import { MAX_TRANSACTION_BYTES, type SolanaOrder, type WireTransaction } from '@/solana/order';
import type { Blockhash } from '@/solana/rpc';
import { associatedTokenAddress, mintOfTokenAccount, TOKEN_2022_PROGRAM, TOKEN_PROGRAM } from '@/solana/tokenAccounts';
import type { KeyPair } from '@/ton/keys/sign';
import { lookAfter, sendSigned } from './sendSigned';
import { signTransaction } from './signTransaction';
import { networkFailure, SendSolanaTransactionError } from './solanaErrors';
import { fetchKit, latestBlockhash, type SolanaNodes, withFallback } from './withFallback';

/** It has the length of a block hash, for a transaction that is only measured. */
const ANY_BLOCKHASH = '11111111111111111111111111111111';
const LOOK_AGAIN_MS = 1000;
/** By then a transaction is final or has expired, unless the nodes don't answer. */
const MOST_LOOKS = 120;

export interface BuildRequest {
  order: SolanaOrder;
  sender: string;
  solanaClients: SolanaNodes;
  /** With it, token accounts that are missing are made on chain, at the sender's cost. */
  keyPair?: KeyPair;
  /** Nothing more is made once it aborts. */
  signal?: AbortSignal;
}

export interface BuiltTransaction {
  /** Unsigned. */
  transaction: WireTransaction;
  lastBlockHash: Blockhash;
  /** The target is itself a token account. */
  isATA: boolean;
}

/** The transaction that carries out an order. */
export async function buildSolanaTransaction(request: BuildRequest): Promise<BuiltTransaction> {
  const { order, sender, solanaClients, keyPair } = request;
  const { target, token } = order;
  const kit = await fetchKit();
  const isATA = !!token && (await isPublicKeyATA(target, token.mint, solanaClients));
  const plan = {
    ...order,
    sender,
    source: token ? associatedTokenAddress(sender, token.mint) : undefined,
    destination: token && !isATA ? associatedTokenAddress(target, token.mint) : target,
  };
  if (kit.compileTransfer(plan, ANY_BLOCKHASH).length > MAX_TRANSACTION_BYTES) {
    throw new SendSolanaTransactionError(t('transfer.solana.error.transactionTooLarge'));
  }

  if (token && keyPair) {
    for (const owner of isATA ? [sender] : [sender, target]) {
      await provideTokenAccount(kit, owner, token.mint, { ...request, keyPair });
    }
  }
  // Last of all: making an account takes a good part of a block hash's life.
  const lastBlockHash = await latestBlockhash(solanaClients);
  return { transaction: kit.compileTransfer(plan, lastBlockHash.blockhash), lastBlockHash, isATA };
}

const accountAt = (address: string, nodes: SolanaNodes) =>
  withFallback('getAccountInfo', nodes, (client) => client.getAccountInfo(address));

/** Raises for a mint, and for an account of another token: nobody could ever move what is sent to them. */
async function isPublicKeyATA(address: string, mint: string, nodes: SolanaNodes): Promise<boolean> {
  const account = await accountAt(address, nodes);
  if (account?.owner !== TOKEN_PROGRAM && account?.owner !== TOKEN_2022_PROGRAM) return false;
  if (mintOfTokenAccount(account) === mint) return true;
  throw new SendSolanaTransactionError(t('transfer.error.invalidAddress'));
}

/** Makes the owner's account unless it is there. Nodes check a transfer against final blocks, so it waits for one. */
async function provideTokenAccount(
  kit: Kit,
  owner: string,
  mint: string,
  { sender, solanaClients: nodes, keyPair, signal }: BuildRequest & { keyPair: KeyPair },
): Promise<void> {
  const account = associatedTokenAddress(owner, mint);
  // Anybody can put lamports at that address, which makes no token account of it.
  if (mintOfTokenAccount(await accountAt(account, nodes))) return;
  const lifetime = await latestBlockhash(nodes);
  const creation = kit.compileTokenAccountCreation({ payer: sender, account, owner, mint }, lifetime.blockhash);
  const signed = signTransaction(kit, creation, keyPair);
  signal?.throwIfAborted();
  await sendSigned(signed, nodes, { stopsAtRefusal: true });

  for (let looks = 0; looks < MOST_LOOKS; looks++) {
    await (nodes.clock ?? realClock).wait(LOOK_AGAIN_MS, signal);
    signal?.throwIfAborted();
    const seen = await lookAfter({ ...signed, lifetime }, nodes);
    if (seen?.outcome.status === 'failed') throw seen.outcome.error;
    if (seen?.isFinalized) return;
  }
  // No payment is out, and making the account a second time costs a fee at most.
  throw networkFailure('connectionTimeout');
}

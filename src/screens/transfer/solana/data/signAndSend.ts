import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { captureError } from '@/core/log';
import type { Network } from '@/core/network';
import type { SolanaOrder } from '@/solana/order';
import type { SolanaRequest } from '@/solana/readRequest';
import { RpcError } from '@/solana/rpc';
import { rentOfMissing } from '@/solana/tokenAccounts';
import type { KeyPair } from '@/ton/keys/sign';
import { buildSolanaTransaction } from './buildSolanaTransaction';
import type { OpenSolanaTransfers, PostOutcome, SolanaPostRequest } from './createOpenSolanaTransfers';
import { newAccountsPaidBy } from './newAccountsPaidBy';
import { refuseUnread } from './refuseUnread';
import { type SignedSolanaTransaction, signTransaction } from './signTransaction';
import { networkFailure } from './solanaErrors';
import { fetchKit, latestBlockhash, type SolanaNodes, type StepOptions, withFallback } from './withFallback';

/** An order as it was confirmed. */
export interface ShownOrder extends SolanaOrder {
  /** With the symbol for its pending record. */
  token: { mint: string; symbol: string; decimals: number } | null;
  /** The user was warned of the target: they don't know it by this payment. */
  isImpostor?: boolean;
}

export interface Signer extends Pick<SolanaPostRequest, 'onTaken' | 'dismissed' | 'isForPage'> {
  keyPair: KeyPair;
  network: Network;
  transfers: OpenSolanaTransfers;
  /** What new token accounts cost, in lamports, as the user has read it. For more than that, and without it, nothing is paid. */
  agreedRent?: bigint;
  /** Once it aborts, no payment goes out any more. One that is out is seen to its end. */
  signal?: AbortSignal;
  /** The payment is about to go out, unless this raises. */
  onPost?(): Promise<void>;
}

export interface Posted {
  /** The transaction's id, in Base58. */
  signature: string;
  /** What was paid, as its pending record shows it. */
  content: SolanaPostRequest['content'];
  outcome: PostOutcome;
}

/** Raises only while the payment isn't out. */
export async function signAndSendSolanaOrder(order: ShownOrder, signer: Signer): Promise<Posted> {
  const { keyPair, network, transfers, agreedRent } = signer;
  const sender = solanaAddressFromPublicKey(keyPair.publicKey);
  const solanaClients = transfers.nodes(network);
  const built = await buildSolanaTransaction({ order, sender, solanaClients });
  refuseUnread(built.accountCost, agreedRent);
  const signed = signTransaction(await fetchKit(), built.transaction, keyPair);

  const { amount, token, target, comment, isImpostor } = order;
  return post(signer, {
    signed,
    lastBlockHash: built.lastBlockHash,
    content: { type: 'tx', tx: { amount, token, target, comment, sender, tokenAccount: built.isATA ? target : null } },
    recipients: isImpostor ? [] : [target],
    options: { stopsAtRefusal: true },
  });
}

/** For what somebody else has built. Raises only while it isn't out. */
export async function signAndSendSolanaTransaction(request: SolanaRequest, signer: Signer): Promise<Posted> {
  const { keyPair, network, transfers, agreedRent } = signer;
  const log = request.isVersioned ? logSolanaError : () => {};
  const logged = (step: string): StepOptions => ({ onFailure: (error, endpoint) => log(error, `${step}:${endpoint}`) });
  const kit = await fetchKit();
  const nodes = transfers.nodes(network);
  const { slots, blockhash } = kit.readTransaction(request.transaction);
  const accounts = newAccountsPaidBy(solanaAddressFromPublicKey(keyPair.publicKey), request.instructions);
  refuseUnread(await withFallback('rentOfMissing', nodes, (client) => rentOfMissing(accounts, client)), agreedRent);

  const latest = await latestBlockhash(nodes, logged('getLatestBlockhash'));
  // Another party's signature holds only for the block hash that it was made with.
  const renewed = slots.length > 1 ? null : latest;
  const unsigned = renewed ? kit.withBlockhash(request.transaction, renewed.blockhash) : request.transaction;
  let signed: SignedSolanaTransaction;
  try {
    signed = signTransaction(kit, unsigned, keyPair);
  } catch (error) {
    log(error, 'sign');
    throw error;
  }

  // An answer that is older than the newest slot would have the payment called expired too soon.
  const slot = renewed || isDurable(request) ? undefined : Math.max(await slotOf(blockhash, nodes), latest.slot ?? 0);
  return post(signer, {
    signed,
    lastBlockHash: renewed ?? { blockhash, lastValidBlockHeight: 0, slot },
    since: latest.slot,
    content: { type: 'instructions', instructions: request.instructions },
    // Whom a site pays in what it has built, the user hasn't chosen.
    recipients: [],
    options: logged('sendEncodedTransaction'),
  });
}

/** What begins by advancing a nonce carries that in the place of a block hash, and no node calls it valid. */
const isDurable = ({ instructions }: SolanaRequest) => instructions[0]?.name === 'system-instruction-4';

/** A node that is behind denies a newer block hash. So it counts from the slot at which one has called it valid. */
const slotOf = (blockhash: string, nodes: SolanaNodes) =>
  withFallback('isBlockhashValid', nodes, async (client) => {
    const { isValid, slot } = await client.isBlockhashValid(blockhash);
    if (!isValid) throw networkFailure('blockhashExpired');
    return slot;
  });

async function post(signer: Signer, request: Omit<SolanaPostRequest, 'owner' | 'network'>): Promise<Posted> {
  const { keyPair, network, transfers, signal, onPost, onTaken, dismissed, isForPage } = signer;
  signal?.throwIfAborted();
  await onPost?.();
  const owner = solanaAddressFromPublicKey(keyPair.publicKey);
  const outcome = await transfers.post({ ...request, owner, network, onTaken, dismissed, isForPage });
  return { signature: request.signed.signature, content: request.content, outcome };
}

function logSolanaError(error: unknown, context: string): void {
  const logs = error instanceof RpcError ? error.facts.logs : undefined;
  captureError(error, 'signAndSendSolanaVersionedTransaction', { context, logs });
}

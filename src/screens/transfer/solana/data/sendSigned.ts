import { RpcError, type SolanaRpc } from '@/solana/rpc';
import type { SignedSolanaTransaction } from './signTransaction';
import { isAlreadyProcessed, isUnclear, mapSolanaError, networkFailure, transactionFailure } from './solanaErrors';
import { type SolanaNodes, type StepOptions, withFallback } from './withFallback';

export type FinalOutcome =
  { status: 'sent' } | { status: 'failed'; error: unknown /** It has run, and cost its fee. */; hasLanded?: boolean };
export type Outcome = FinalOutcome | { status: 'unknown' };

/** What a node shows of a transaction. */
export type Sighting = FinalOutcome & { isFinalized?: boolean };

interface SendOptions extends StepOptions {
  /** These very bytes were sent before, for another confirmation. */
  isRepeat?: boolean;
}

/**
 * Hands the same bytes to the nodes until one takes them, so they run once at most. After an attempt without a clear answer
 * no refusal proves anything: a transaction that has run may later be refused as expired. Never rejects.
 */
export async function sendSigned(
  { wire, signature }: SignedSolanaTransaction,
  nodes: SolanaNodes,
  { isRepeat, ...options }: SendOptions = {},
): Promise<Outcome> {
  let mayBeOut = false;
  async function attempt(client: SolanaRpc): Promise<void> {
    try {
      await client.sendTransaction(wire);
    } catch (error) {
      if (!(error instanceof RpcError)) throw error;
      // Browsers and Android send a request again by themselves when its connection breaks, and tell nobody.
      if ((mayBeOut || !isRepeat) && isAlreadyProcessed(error)) return;
      mayBeOut ||= isUnclear(error);
      throw error;
    }
  }

  try {
    await withFallback('sendEncodedTransaction', nodes, attempt, options);
    return { status: 'sent' };
  } catch (error) {
    if (!mayBeOut) return { status: 'failed', error };
    return (await findSignature(signature, nodes)) ?? { status: 'unknown' };
  }
}

/** Null when the node knows nothing of it. Raises when it doesn't say. */
async function askFor(signature: string, client: SolanaRpc): Promise<Sighting | null> {
  const status = await client.getSignatureStatus(signature);
  if (!status) return null;
  if (status.err === null) return { status: 'sent', isFinalized: status.confirmationStatus === 'finalized' };
  const logs = await client.getLogs(signature).catch(() => []);
  return { status: 'failed', error: mapSolanaError(transactionFailure(status.err, logs)), hasLanded: true };
}

/** The first answer that one of the endpoints has. */
export const askEither = async <Answer>(nodes: SolanaNodes, ask: (client: SolanaRpc) => Promise<Answer | null>) =>
  (await ask(nodes.client).catch(() => null)) ?? (await ask(nodes.publicClient).catch(() => null));

const findSignature = (signature: string, nodes: SolanaNodes) =>
  askEither(nodes, (client) => askFor(signature, client));

/**
 * What has become of a transaction that may be out. Null while it still may land, or nobody says. Without a block hash it
 * doesn't expire. Never rejects.
 */
export async function lookForOutcome(
  { signature, blockhash }: { signature: string; blockhash?: string },
  nodes: SolanaNodes,
): Promise<Sighting | null> {
  const found = await findSignature(signature, nodes);
  if (found || !blockhash) return found;

  const clients = [nodes.client, nodes.publicClient];
  const verdicts = await Promise.all(clients.map((client) => client.isBlockhashValid(blockhash).catch(() => null)));
  // A node that lags behind denies a block hash too: it hasn't seen it yet.
  if (verdicts.includes(true)) return null;
  // It may land between two questions, so the nodes that call the block hash too old are asked for it afterwards.
  const deniers = clients.filter((_, index) => verdicts[index] === false);
  const answers = await Promise.all(deniers.map((client) => askFor(signature, client).catch(() => undefined)));
  const expired = { status: 'failed', error: networkFailure('blockhashExpired') } as const;
  return answers.find(Boolean) ?? (answers.includes(null) ? expired : null);
}

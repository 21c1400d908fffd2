import { within } from '@/core/calls/within';
import { type Blockhash, RpcError, type SolanaRpc } from '@/solana/rpc';
import { askLater, endpointsOf, noteSilence } from '@/sync/solana/solanaClients';
import type { SignedSolanaTransaction } from './signTransaction';
import {
  hasExpired,
  isAlreadyProcessed,
  isNetworkFailure,
  isUnclear,
  mapSolanaError,
  networkFailure,
  transactionFailure,
} from './solanaErrors';
import { type SolanaNodes, type StepOptions, withFallback } from './withFallback';

export type FinalOutcome =
  | { status: 'sent' }
  | { status: 'failed'; error: unknown /** It has run, and cost its fee. */; hasLanded?: boolean }
  /** It can't land any more, and no node can say whether it has. */
  | { status: 'unclear' };

/** No block hash expires in fewer slots. A node may call one expired that it only doesn't know. */
const SHORTEST_LIFE = 150;

/** A transaction that may be out. */
export interface OutTransaction {
  signature: string;
  /** While it can land and no node shows it, these are handed in again. */
  wire?: Uint8Array;
  /** It can't land any more once this has expired. Null while nothing is known that would tell. */
  lifetime: Pick<Blockhash, 'blockhash' | 'slot'> | null;
  /** It was signed after this slot. Only a node whose history goes back so far can deny it. */
  since?: number;
}

/**
 * A payment has expired that was signed a moment ago. Providers that are behind name block hashes that no other node knows any
 * more: the user's next try gets one of the other node.
 */
const doubtProvider = ({ client, clock }: SolanaNodes) => askLater(client, clock);

/**
 * Hands the same bytes to the nodes until one takes them, or gives no clear answer: from then on they may be out, and only
 * the chain tells what becomes of them. Raises in words when nothing is out.
 */
export async function sendSigned(
  { signature, wire }: SignedSolanaTransaction,
  nodes: SolanaNodes,
  options?: StepOptions,
): Promise<void> {
  const handIn = (client: SolanaRpc) =>
    client.sendTransaction(wire).catch((error) => {
      noteSilence(client, error, nodes.clock);
      if (error instanceof RpcError && hasExpired(error)) doubtProvider(nodes);
      // Browsers and Android send a request again by themselves when its connection breaks, and tell nobody.
      if (!(error instanceof RpcError && (isUnclear(error) || isAlreadyProcessed(error)))) throw error;
      // If the provider hasn't got them, its block hash would expire meanwhile. A refusal says nothing of the provider.
      if (client === nodes.client) void nodes.publicClient.sendTransaction(wire).catch(() => {});
    });
  try {
    await withFallback('sendEncodedTransaction', nodes, handIn, options);
  } catch (error) {
    // Behind a gateway one node may have taken them, and another say that it can't.
    const isKnown = async (client: SolanaRpc) => (await client.getSignatureStatus(signature)).status;
    // What one node has refused may be out all the same: the other has run it, or takes it as well. It first says that it would:
    // if it got the bytes and kept silent, nobody would know any more that a refused payment isn't out.
    const isTaken = async () => {
      // If the other node can't say, a second question shows whether the first one only mixes up its answers.
      for (const client of [nodes.publicClient, nodes.client]) {
        const result = await soon(client.simulateTransaction(wire), nodes).catch((failure) => {
          if (!isNetworkFailure(mapSolanaError(failure))) throw failure;
        });
        if (!result) continue;
        if (result.err === null) await handIn(client);
        return result.err === null || result.err === 'AlreadyProcessed';
      }
      // It may be out, and the chain will tell.
      return true;
    };
    if (!(await (isNetworkFailure(error) ? askEither(nodes, isKnown) : isTaken().catch(() => false)))) throw error;
  }
}

/** `missingAt` is a slot at which the node knew nothing of it. */
async function askFor(
  signature: string,
  client: SolanaRpc,
): Promise<{ seen?: FinalOutcome | 'tooFresh'; missingAt?: number }> {
  const { status, slot } = await client.getSignatureStatus(signature);
  if (!status) return { missingAt: slot };
  const { err, confirmationStatus } = status;
  // It may still be gone with its block.
  if (confirmationStatus === 'processed') return { seen: 'tooFresh' };
  // The answer doesn't say of which transaction it tells: a node that mixes them up names another slot the next time.
  if ((await client.getSignatureStatus(signature)).status?.slot !== status.slot) return {};
  if (err === null) return { seen: { status: 'sent' } };
  const logs = await client.getLogs(signature).catch(() => []);
  const error = mapSolanaError(transactionFailure(err, logs));
  return { seen: { status: 'failed', error, hasLanded: true } };
}

/** The first answer that one of the endpoints has. Null if they have none, or can't be reached. */
export async function askEither<Answer>(
  nodes: SolanaNodes,
  ask: (client: SolanaRpc) => Promise<Answer | null>,
): Promise<Answer | null> {
  const [first, second] = endpointsOf(nodes);
  try {
    const answer = await ask(first);
    // A provider that keeps silent comes last, and would hold up every question that the other node can't answer yet.
    if (answer !== null || second === nodes.client) return answer;
  } catch (error) {
    noteSilence(first, error, nodes.clock);
  }
  return ask(second).catch(() => null);
}

/** For what the user waits for and can do without: undefined when it takes longer than five seconds. */
export const soon = <Answer>(answer: Promise<Answer>, { clock }: SolanaNodes): Promise<Answer | undefined> =>
  within(5000, answer, clock);

/**
 * Looks what has become of a transaction that may be out. Null while it may still land. It is "unclear" while no node can
 * say: a silent one may be back by the next look. Never rejects.
 */
export async function lookAfter(out: OutTransaction, nodes: SolanaNodes): Promise<FinalOutcome | null> {
  const outcome = await look(out, nodes);
  // Who hears that it can't land any more pays again. One wrong answer must not be enough for that.
  return outcome?.status === 'failed' && !outcome.hasLanded ? look(out, nodes) : outcome;
}

async function look(
  { signature, wire, lifetime, since = 0 }: OutTransaction,
  nodes: SolanaNodes,
): Promise<FinalOutcome | null> {
  const found = await askEither(nodes, async (client) => (await askFor(signature, client)).seen ?? null);
  if (found) return found === 'tooFresh' ? null : found;

  const expiredAt = lifetime
    ? await askEither(nodes, async (client) => {
        const { isValid, slot } = await client.isBlockhashValid(lifetime.blockhash, lifetime.slot);
        return isValid || slot < (lifetime.slot ?? 0) + SHORTEST_LIFE ? null : slot;
      })
    : null;
  if (expiredAt === null) {
    // A node may take it and pass nothing on. It runs once at most, however often it is handed in.
    const [first, second] = endpointsOf(nodes);
    if (wire) {
      void second.sendTransaction(wire).catch(() => {});
      await first.sendTransaction(wire).catch(() => {});
    }
    return null;
  }

  // It may have landed meanwhile, and a node that is behind hasn't seen that.
  const lookAgain = async (client: SolanaRpc) => {
    const { seen, missingAt = 0 } = await askFor(signature, client);
    return { seen, isDenied: missingAt >= expiredAt && (await client.getFirstAvailableBlock()) <= since };
  };
  const clients = [nodes.client, nodes.publicClient];
  const answers = await Promise.all(clients.map((client) => lookAgain(client).catch(() => null)));
  const seen = answers.find((answer) => answer?.seen)?.seen;
  if (seen) return seen === 'tooFresh' ? null : seen;
  if (!answers.some((answer) => answer?.isDenied)) return { status: 'unclear' };
  doubtProvider(nodes);
  return { status: 'failed', error: networkFailure('blockhashExpired') };
}

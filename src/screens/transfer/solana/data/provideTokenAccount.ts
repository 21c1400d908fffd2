import { realClock } from '@/core/calls/backoff';
import { t } from '@/i18n/t';
import type { Kit } from '@/solana/loadKit';
import { SIGNATURE_FEE } from '@/solana/order';
import type { SolanaRpc } from '@/solana/rpc';
import { rentOfMissing, tokensIn } from '@/solana/tokenAccounts';
import type { KeyPair } from '@/ton/keys/sign';
import { payerShortfall } from './payerShortfall';
import { lookAfter, sendSigned } from './sendSigned';
import { signTransaction } from './signTransaction';
import { networkFailure, SendSolanaTransactionError, transactionFailure } from './solanaErrors';
import { accountAt, latestBlockhash, type SolanaNodes, withFallback } from './withFallback';

const LOOK_AGAIN_MS = 1000;
/** By then a transaction is final or has expired, unless the nodes don't answer. */
const MOST_LOOKS = 120;

export interface TokenAccountPlan {
  /** Pays for it. */
  payer: string;
  account: string;
  owner: string;
  mint: string;
}

/**
 * What it takes to make the account, in lamports: 0 if it is there. Raises when it belongs to somebody else by now, and when
 * nothing would be left for a transfer.
 */
export async function tokenAccountCost(plan: TokenAccountPlan, nodes: SolanaNodes): Promise<bigint> {
  const { payer, account, owner } = plan;
  const there = tokensIn(await accountAt(account, nodes));
  if (there && there.owner !== owner) throw new SendSolanaTransactionError(t('transfer.error.invalidAddress'));
  if (there) return 0n;
  const missing = [{ address: account, isClosed: true }];
  const rent = await withFallback('rentOfMissing', nodes, (client) => rentOfMissing(missing, client));
  const cost = rent + SIGNATURE_FEE;
  const shortfall = await payerShortfall(payer, cost + SIGNATURE_FEE, nodes);
  if (shortfall) throw shortfall;
  return cost;
}

/**
 * Makes a missing account, unless the transfer for which it is made would fail. Nodes check a transfer against final
 * blocks, so it waits for one.
 */
export async function provideTokenAccount(
  kit: Kit,
  plan: TokenAccountPlan,
  transfer: Parameters<Kit['compileTransfer']>[0],
  { nodes, keyPair, signal }: { nodes: SolanaNodes; keyPair: KeyPair; signal?: AbortSignal },
): Promise<void> {
  const lifetime = await latestBlockhash(nodes);
  const trial = kit.compileTokenAccountCreation(plan, lifetime.blockhash, transfer);
  const simulate = async (client: SolanaRpc) => {
    const { err, logs } = await client.simulateTransaction(trial);
    if (err !== null) throw transactionFailure(err, logs);
  };
  await withFallback('simulateTransaction', nodes, simulate, { stopsAtRefusal: true, signal });

  const signed = signTransaction(kit, kit.compileTokenAccountCreation(plan, lifetime.blockhash), keyPair);
  signal?.throwIfAborted();
  await sendSigned(signed, nodes, { stopsAtRefusal: true });

  for (let looks = 0; looks < MOST_LOOKS; looks++) {
    await (nodes.clock ?? realClock).wait(LOOK_AGAIN_MS, signal);
    signal?.throwIfAborted();
    const seen = await lookAfter({ ...signed, lifetime, since: lifetime.slot }, nodes);
    if (seen?.outcome.status === 'failed') throw seen.outcome.error;
    if (seen?.isFinalized) return;
  }
  // No payment is out, and making the account a second time costs a fee at most.
  throw networkFailure('connectionTimeout');
}

import { type BackoffClock, createBackoff } from '@/core/calls/backoff';
import { errorText, logger } from '@/core/log';
import type { Network } from '@/core/network';
import type { Agreement } from '@/security/lock/agreement';
import { fetchOnce } from '@/sync/cache/queryClient';
import { chainConfigQuery } from '@/sync/chain/chainConfig';
import { oldWalletsOf } from '@/sync/chain/oldWallets';
import type { OpenTransfers, Outcome, TransfersHost } from '@/sync/transfers/createOpenTransfers';
import type { Address } from '@/ton/address';
import { fetchAccountNow } from '@/ton/client/accountAt';
import type { KeyPair } from '@/ton/keys/sign';
import { type WalletState, walletState } from '@/ton/wallets/walletState';
import { paymentText } from '@/ui/transfer/paymentText';
import type { NamedTransfer } from '../../data/announceOutcome';
import { buildTransfer, transferTimeout } from '../../data/buildTransfer';
import { estimateFees } from '../../data/estimateFees';

export interface MigrationStep {
  type: 'check' | 'transfer';
  address: Address;
}

interface Migration {
  keyPair: KeyPair;
  /** To empty all of them. */
  agreement: Agreement;
  /** The key's current wallet. */
  destination: Address;
  /** Wallets in use, which keep their coins. The destination is one of them. */
  inUse: readonly Address[];
  network: Network;
  onStep(step: MigrationStep): void;
  /** Ends the run before its next wallet. What is posted goes on. */
  signal: AbortSignal;
}

export interface MigrationHost extends Pick<TransfersHost, 'client'> {
  clock: BackoffClock;
  openTransfers: Pick<OpenTransfers, 'prepareSigning' | 'post'>;
}

/** Why an old wallet may still have its coins. */
export type Setback = { outcome: Exclude<Outcome, { status: 'sent' }>; transfer: NamedTransfer } | Error;

/** Empties the older wallets of a key one after another, with one attempt for each. Gives what went wrong. */
export async function migrate(migration: Migration, host: MigrationHost): Promise<Setback[]> {
  const { keyPair, agreement, destination, inUse, network, onStep, signal } = migration;
  const { openTransfers, clock, client } = host;
  const retry = createBackoff({ clock, onError: (_, error) => logger('migration').warn(errorText(error)) });
  const setbacks: Setback[] = [];
  for (const wallet of oldWalletsOf(keyPair.publicKey)) {
    if (signal.aborted || inUse.some((address) => address.equals(wallet.address))) continue;
    try {
      onStep({ type: 'check', address: wallet.address });
      const state = await openTransfers.prepareSigning(wallet, network, signal);
      const config = await retry('config', () => fetchOnce(chainConfigQuery(network)), { signal });
      const timeout = transferTimeout(state.now);
      const all = { amount: 0n, amountAll: true, payload: null, stateInit: null, bounce: false };
      const draft = { wallet, messages: [{ ...all, target: destination.toRawString() }] };
      const unsigned = buildTransfer(draft, { ...state, timeout });
      // Less would be burnt. An old answer, or a wrong one, would leave coins behind unseen: so both have to say it.
      const isLess = (seen: WalletState) => seen.balance <= estimateFees(config, unsigned, seen, timeout);
      const lookAgain = () => fetchAccountNow(client(network), wallet.address);
      const seen = isLess(state) ? walletState(await retry('account', lookAgain, { signal }), state.seqno) : state;
      if (isLess(seen)) continue;

      signal.throwIfAborted();
      const transfer = buildTransfer(draft, { ...state, timeout, secretKey: keyPair.secretKey });
      onStep({ type: 'transfer', address: wallet.address });
      const record = { fees: 0n, amount: -seen.balance, address: destination, body: null };
      const request = { transfer, network, state, record, recipients: [destination], isUnlisted: true };
      const outcome = await openTransfers.post(request);
      if (outcome.status !== 'sent') {
        setbacks.push({ outcome, transfer: { ...transfer, payment: paymentText(record, network, wallet.address) } });
      }
    } catch (error) {
      if (!signal.aborted) setbacks.push(error instanceof Error ? error : new Error(String(error)));
      // The others would only say the same.
      if (!agreement.holds()) break;
    }
  }
  return setbacks;
}

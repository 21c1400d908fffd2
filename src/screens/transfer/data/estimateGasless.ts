import { createBackoffFailable, type Retry } from '@/core/calls/backoff';
import type { Network } from '@/core/network';
import { fetchGaslessEstimate } from '@/sync/transfers/gaslessRelay';
import type { Address } from '@/ton/address';
import { toHex } from '@/ton/bytes';
import { beginCell } from '@/ton/cell/Builder';
import type { Cell } from '@/ton/cell/Cell';
import { type JettonTransfer, jettonTransferBody } from '@/ton/contracts/jettonTransfer';
import { internal, storeMessageRelaxed } from '@/ton/tlb/message';
import { loadStateInit } from '@/ton/tlb/stateInit';
import type { WalletContract } from '@/ton/wallets/WalletContract';
import type { DraftMessage } from './buildTransfer';
import { checkRelayMessages, updateTargetAmount, wholeNumberOf } from './relayMessages';

/** The user can pay in coins instead, and isn't kept waiting for long. */
const threeTries = createBackoffFailable({ maxFailureCount: 3, maxDelay: 2000, logErrors: true });

/** Base units that the estimate is made with less, so that the relay also prices a whole balance. */
const ADJUSTMENT = 1n;
/** Nanotons for the jetton wallets' work. */
const ATTACHED = 50_000_000n;

export interface GaslessRequest {
  wallet: WalletContract;
  network: Network;
  master: Address;
  jettonWallet: Address;
  /** What it holds. */
  balance: bigint;
  /** Of the order's message. */
  transfer: JettonTransfer;
  stateInit: Cell | null;
  /** As the configuration names it. */
  relay: Address;
  /** Nanotons that the same transfer costs without the relay. */
  tonFees: bigint;
}

/** Amounts are base units of the jetton. */
export interface GaslessOffer {
  ok: true;
  commission: bigint;
  /** What the recipient gets: show and record this one. */
  amount: bigint;
  /** Checked. Sign them in a draft with `viaRelay`. */
  messages: DraftMessage[];
}

/** Asks the relay to carry a jetton transfer. Raises when it can't be reached, and for an answer that must not be signed. */
export async function estimateGasless(
  { wallet, network, master, jettonWallet, balance, transfer, stateInit, relay, tonFees }: GaslessRequest,
  { signal, retry = threeTries }: { signal?: AbortSignal; retry?: Retry } = {},
): Promise<GaslessOffer | { ok: false; error: string }> {
  const { amount, destination, forwardPayload } = transfer;
  const attached = ATTACHED + tonFees;
  const message = internal({
    to: jettonWallet,
    value: attached,
    init: stateInit && loadStateInit(stateInit.beginParse()),
    body: jettonTransferBody({
      ...transfer,
      queryId: 0n,
      amount: amount > 0n ? amount - ADJUSTMENT : 0n,
      responseDestination: relay,
      forwardTonAmount: 1n,
    }),
  });
  const data = {
    wallet_address: wallet.address.toRawString(),
    wallet_public_key: toHex(wallet.publicKey),
    messages: [{ boc: toHex(beginCell().storeWritable(storeMessageRelaxed(message)).endCell().toBoc()) }],
  };
  const { isTestnet } = network;
  const estimate = await retry('txLoad-gasless', () => fetchGaslessEstimate(master, isTestnet, data, signal), {
    signal,
  });
  if (!estimate.ok) return estimate;

  const commission = wholeNumberOf(estimate.commission);
  const asked = { relayerAddress: relay, targetAddress: destination, walletAddress: jettonWallet, amount };
  const corrected = updateTargetAmount({
    ...asked,
    messages: estimate.messages,
    balance,
    adjustEstimateAmount: ADJUSTMENT,
  });
  return { ok: true, commission, ...checkRelayMessages(corrected, { ...asked, attached, forwardPayload, commission }) };
}

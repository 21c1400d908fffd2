import type { LedgerTransfer } from '@/ledger/LedgerClient.types';
import { resolveLedgerPayload } from '@/ledger/payload';
import { messageOf, orderOf, signedBody } from '@/ledger/transferRequest';
import type { ChainConfig } from '@/sync/chain/chainConfig';
import type { Cell } from '@/ton/cell/Cell';
import { internal } from '@/ton/tlb/message';
import { loadStateInit } from '@/ton/tlb/stateInit';
import type { WalletContract } from '@/ton/wallets/WalletContract';
import type { WalletState } from '@/ton/wallets/walletState';
import { type BuiltTransfer, externalMessage, SendMode } from './buildTransfer';
import { estimateFees } from './estimateFees';

/**
 * The transfer as the device writes it, around the `body` that it has signed. Without one it serves an estimate. Raises
 * for a state that is none.
 */
export function buildLedgerTransfer(
  wallet: WalletContract,
  request: LedgerTransfer,
  body: Cell = signedBody(orderOf(request)),
): BuiltTransfer {
  const { to, amount, bounce, payload, stateInit, seqno, timeout, sendMode } = request;
  const init = stateInit && loadStateInit(stateInit.beginParse());
  const message = internal({ to, value: amount, bounce, init, body: payload && resolveLedgerPayload(payload) });
  return {
    wallet,
    body,
    external: externalMessage(wallet, seqno, body),
    seqno,
    expiry: timeout,
    messageCount: 1,
    viaRelay: false,
    messages: [{ ...message, cell: messageOf(request) }],
    sendMode,
  };
}

interface Payer {
  wallet: WalletContract;
  config: ChainConfig;
}

/** Storage is charged by the second, and the transfer may run as late as its timeout. */
const latestFee = ({ config, wallet }: Payer, request: LedgerTransfer, state: WalletState): bigint =>
  estimateFees(config, buildLedgerTransfer(wallet, request), state, request.timeout);

/** Sending the whole balance would take along what a wallet holds beside it: such a wallet sends what its fee leaves. */
export function keepingTheRest(payer: Payer, request: LedgerTransfer, state: WalletState): LedgerTransfer {
  if (request.sendMode !== SendMode.WholeBalance || !state.holdsMore) return request;
  const all = { ...request, amount: state.balance, sendMode: SendMode.Usual };
  return { ...all, amount: state.balance - latestFee(payer, all, state) };
}

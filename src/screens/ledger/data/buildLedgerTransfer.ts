import type { LedgerTransfer } from '@/ledger/LedgerClient.types';
import { resolveLedgerPayload } from '@/ledger/payload';
import { messageOf, orderOf, signedBody } from '@/ledger/transferRequest';
import type { Cell } from '@/ton/cell/Cell';
import { internal } from '@/ton/tlb/message';
import { loadStateInit } from '@/ton/tlb/stateInit';
import type { WalletContract } from '@/ton/wallets/WalletContract';
import { type BuiltTransfer, externalMessage } from '../../transfer/data/buildTransfer';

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
    destroys: false,
    messages: [{ ...message, cell: messageOf(request) }],
    sendMode,
  };
}

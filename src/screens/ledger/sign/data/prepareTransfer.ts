/*
 * Turns a hardware wallet order into all that its summary and signing need, or into a refusal that
 * can be shown. The address, the payload and the size are checked first, as they need no network.
 * Then the last block is read, and the wallet's state and the message are read at its number, so
 * that they describe one moment. Inner steps throw to stop; the outer function catches that and
 * resolves with a `LoadRefusal`.
 */
import type { LedgerWallet } from '@/core/appState/ledgerRecords';
import { backoff } from '@/core/calls/backoff';
import { captureError } from '@/core/log';
import type { Network } from '@/core/network';
import { resolveLedgerPayload } from '@/ledger/payload';
import type { LedgerOrder } from '@/navigation/params/transfer';
import type { ChainConfig } from '@/sync/chain/chainConfig';
import { tonClient } from '@/sync/chain/clients';
import type { SigningState } from '@/sync/transfers/createOpenTransfers';
import { parseAddress } from '@/ton/address';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import type { WalletContract } from '@/ton/wallets/WalletContract';
import type { LoadedOrderMessage } from '../../../transfer/confirm/data/loadedTransfer';
import { invalidTransaction, LoadRefusal, nameTarget } from '../../../transfer/confirm/data/loadTransfer';
import { isExpired } from '../../../transfer/confirm/data/objections';
import { fetchRestriction, readMessages } from '../../../transfer/confirm/data/readMessages';
import { readTokenOrder } from '../../../transfer/confirm/data/readTokenOrder';
import { shownTarget } from '../../../transfer/confirm/data/summary';
import { buildLedgerTransfer } from '../../../transfer/data/buildLedgerTransfer';
import { isTooLarge } from '../../../transfer/data/buildTransfer';
import { estimateFees } from '../../../transfer/data/estimateFees';
import { fetchWalletState } from '../../../transfer/data/fetchSeqno';
import { draftOf } from '../../../transfer/data/transferRules';

export interface LedgerTransferRequest {
  /** It pays, whichever is selected by then. */
  addr: LedgerWallet;
  network: Network;
  order: LedgerOrder;
}

/** An order with all that is needed to show, check and sign it. */
export interface PreparedTransfer extends LedgerTransferRequest {
  wallet: WalletContract;
  /** Its `restricted` also holds for the recipient of tokens. */
  message: LoadedOrderMessage;
  /** In nanotons. */
  fees: bigint;
  config: ChainConfig;
  /** Of the wallet, when the order was prepared. */
  state: SigningState;
}

interface Options {
  config: ChainConfig;
  bounceableFormat: boolean;
  signal: AbortSignal;
}

/** Reads all that the summary needs, at one block. Remote reads go on until they are answered or `signal` aborts. */
export const prepareTransfer = (
  request: LedgerTransferRequest,
  options: Options,
): Promise<PreparedTransfer | LoadRefusal> =>
  prepare(request, options).catch((error) => {
    // A refusal thrown on purpose keeps its own title. Other errors become a general one, and are
    // logged unless the caller aborted. An aborted call therefore resolves with a refusal too, so
    // callers must check their signal before they show it.
    if (error instanceof LoadRefusal) return error;
    if (!options.signal.aborted) captureError(error, 'prepareTransfer');
    return invalidTransaction();
  });

async function prepare(request: LedgerTransferRequest, options: Options): Promise<PreparedTransfer> {
  const { addr, network, order } = request;
  const { config, bounceableFormat, signal } = options;
  const to = parseAddress(order.target);
  if (!to) throw new LoadRefusal('transfer.error.invalidAddress', 'transfer.error.invalidAddressMessage');

  const wallet = contractFromPublicKey(addr.publicKey);
  const payload = order.payload && resolveLedgerPayload(order.payload);
  // The result is dropped: the call matters only when it throws, which ends the preparation before
  // any remote read.
  readTokenOrder({ target: order.target, payload }, network);
  // Built to be measured, not signed: once at number 0 for the size and once at the real number
  // for the fees. It doesn't leave this function, so the time may be 0.
  const build = (seqno: number) => buildLedgerTransfer(wallet, draftOf(order, to, { seqno, now: 0 }));
  // At number 0 it is largest: the wallet's own code goes along.
  if (isTooLarge(build(0))) throw invalidTransaction('transfer.error.tooLarge');

  const client = tonClient(network);
  const { last, now } = await backoff('transfer', () => client.getLastBlock(), { signal });
  // Judged by the time that came with the block, not by the phone's clock.
  if (isExpired(order.validUntil, now)) throw invalidTransaction();
  const block = last.seqno;
  const { target, amount, amountAll, stateInit } = order;
  const reading = { owner: wallet.address, network, block, bounceableFormat, lastForm: () => undefined, signal };
  // For tokens, `order.target` is a token wallet, so the person who receives them needs a check of
  // their own.
  const recipient = order.payload?.type === 'jetton-transfer' ? order.payload.destination : null;
  // The three reads run side by side, and the first to fail fails the whole. Without a token
  // recipient the last entry is just null.
  const [state, [read], isRecipientRestricted] = await Promise.all([
    backoff('transfer', () => fetchWalletState(client, block, wallet.address), { signal }),
    readMessages([{ target, amount, amountAll, stateInit, payload }], reading),
    recipient && fetchRestriction(signal).then((isRestricted) => isRestricted(recipient)),
  ]);

  const message = { ...read!, restricted: read!.restricted || !!isRecipientRestricted };
  // The result isn't used: the call either refuses a name that no longer leads to the shown
  // address, or leaves the name on the message.
  if (order.domain) await nameTarget(shownTarget(message), order.domain, { ...config, network, signal });
  const fees = estimateFees(config, build(state.seqno), state, now);
  // The block and its time go along with the state, so that later steps know which moment it
  // describes.
  return { ...request, wallet, message, fees, config, state: { ...state, block, now } };
}

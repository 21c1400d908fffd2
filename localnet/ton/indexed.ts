/*
 * Turns transaction cells of the local chain into the records that a history service would return.
 * `storedTransaction` parses a whole transaction, writes its addresses in the network's form and
 * adds the key of a describing text. `jettonTransferOf` takes a transaction of a jetton wallet
 * instead and reports the transfer from its owner's side, whether the jettons left or arrived.
 */
import type { Address } from '@/ton/address';
import { toBase64 } from '@/ton/bytes';
import type { Cell } from '@/ton/cell/Cell';
import { fromNano } from '@/ton/coins';
import { loadForwardPayload, readJettonTransfer } from '@/ton/contracts/jettonTransfer';
import { parseMessageBody } from '@/ton/messageBody';
import type { Message } from '@/ton/tlb/message';
import { loadTransaction } from '@/ton/tlb/transaction';
import { addressText, type Located, readAddress } from '../requests';
import type { Chain } from './chain';
import { parseTransaction } from './parsedTransaction';

// The ledger's transactions as the history service keeps them.

/** The key of the text that says what a body does. */
function describe(body: Cell): { res: string; options?: Record<string, string> } | undefined {
  // A body of any other type gets no description, which leaves `op` undefined in the stored
  // record.
  const message = parseMessageBody(body);
  switch (message?.type) {
    case 'jetton::transfer':
      return { res: 'tx.tokenTransfer' };
    case 'jetton::transfer_notification':
      return { res: message.data.sender ? 'known.tokenReceived' : 'common.airdrop' };
    case 'jetton::excesses':
      return { res: 'known.cashback' };
    case 'veskar-staking::deposit':
      return { res: 'known.deposit' };
    case 'deposit::ok':
      return { res: 'known.depositOk' };
    case 'withdraw':
      // A stake of zero stands for withdrawing everything, so no amount is given with that text.
      return message.data.stake > 0n
        ? { res: 'known.withdraw', options: { coins: fromNano(message.data.stake) } }
        : { res: 'known.withdrawAll' };
    case 'withdraw::ok':
      return { res: 'known.withdrawAll' };
    case 'nuvela::account::top_up':
      return { res: 'known.nuvela.accountTopUp', options: { amount: fromNano(message.amount) } };
    case 'nuvela::account::limits_change': {
      // Limits that are zero or absent are dropped; each of the others becomes an option under its
      // own field name.
      const limits = Object.entries(message.data).flatMap(([name, limit]) => (limit ? [[name, fromNano(limit)]] : []));
      return { res: 'known.nuvela.accountLimitsChange', options: Object.fromEntries(limits) };
    }
  }
}

export function storedTransaction({ address, network }: Located, cell: Cell) {
  // The cell is read twice: here for the raw messages with their address objects and currencies,
  // then by `parseTransaction` for the record. Both keep the outgoing messages in the same order,
  // since they are paired by index below.
  const { inMessage, outMessages } = loadTransaction(cell.beginParse());
  const record = parseTransaction(address, cell);
  const { parsed, operation } = record;
  const inForm = (text: string) => addressText({ address: readAddress(text).address, network });
  const stored = (written: (typeof record.outMessages)[number], { info }: Message) => {
    // External messages lack an address on one side, so they stay as the parser wrote them.
    if (info.type !== 'internal') return written;
    const [src, dest] = [info.src!, info.dest].map((party) => addressText({ address: party, network }));
    return { ...written, info: { ...written.info, src, dest, extraCurrency: info.value.extracurrency } };
  };
  // An incoming internal message describes the transaction. If a wallet was called from outside,
  // its first outgoing internal message does: an order with two transfers is named after the
  // first.
  const main = [inMessage, ...outMessages].find((message) => message?.info.type === 'internal');
  // An external message that led to no outgoing message counts as failed, whatever status the
  // parser found.
  const sentNothing = inMessage?.info.type === 'external-in' && outMessages.length === 0;
  return {
    ...record,
    address: inForm(record.address),
    inMessage: inMessage && stored(record.inMessage!, inMessage),
    outMessages: outMessages.map((message, index) => stored(record.outMessages[index]!, message)),
    parsed: {
      ...parsed,
      status: sentNothing ? 'failed' : parsed.status,
      dest: parsed.dest && inForm(parsed.dest),
      resolvedAddress: inForm(parsed.resolvedAddress),
      mentioned: parsed.mentioned.map(inForm),
    },
    operation: { ...operation, address: inForm(operation.address), op: main ? describe(main.body) : undefined },
  };
}

const INTERNAL_TRANSFER = 0x178d4519;

/** What one jetton wallet tells another. Null for any other body. */
function readArrival(body: Cell) {
  // Bodies come from anyone and may end too early or hold something else; a read that throws then
  // means "not an arrival".
  try {
    const slice = body.beginParse();
    if (slice.loadUint(32) !== INTERNAL_TRANSFER) return null;
    // The order of the two reads matters, as both move the same slice: 64 bits are skipped, then
    // come the amount and the sender.
    const [amount, source] = [slice.skip(64).loadCoins(), slice.loadAddress()];
    // The next two fields are read only to bring the slice to the forward payload.
    slice.loadMaybeAddress();
    slice.loadCoins();
    return { amount, source, forwardPayload: loadForwardPayload(slice), customPayload: null };
  } catch {
    return null;
  }
}

/** The transfer that a transaction of the owner's jetton wallet carried. Null if it did something else. */
export function jettonTransferOf(chain: Chain, owner: Address, cell: Cell) {
  const { inMessage, description, lt, hash, now } = loadTransaction(cell.beginParse());
  if (inMessage?.info.type !== 'internal') return null;
  // Only a message from the owner can be an order to send. That body doesn't name the source, so
  // the owner is filled in below; for an arrival the owner is the destination.
  const sent = inMessage.info.src?.equals(owner) ? readJettonTransfer(inMessage.body) : null;
  const arrived = readArrival(inMessage.body);
  const transfer = sent ? { ...sent, source: owner } : arrived && { ...arrived, destination: owner };
  if (!transfer) return null;
  const { network } = chain;
  // The transaction must be one of this chain's own, or `executed` gives null and the trace can't
  // be read. An aborted transfer is returned too, so callers have to look at its flag before they
  // count the amount.
  return {
    trace_id: toBase64(chain.executed(hash)!.trace),
    transaction_lt: `${lt}`,
    transaction_hash: toBase64(hash),
    transaction_now: now,
    transaction_aborted: description.type === 'generic' && description.aborted,
    source: addressText({ address: transfer.source, network }),
    destination: addressText({ address: transfer.destination, network }),
    amount: `${transfer.amount}`,
    forward_payload: transfer.forwardPayload?.toBase64() ?? null,
    custom_payload: transfer.customPayload?.toBase64() ?? null,
  };
}

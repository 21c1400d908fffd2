import { captureError } from '@/core/log';
import { fromBnWithDecimals } from '@/core/money/amounts';
import type { Network } from '@/core/network';
import { Address } from '@/ton/address';
import { Cell } from '@/ton/cell/Cell';
import { fromNano } from '@/ton/coins';
import { coinsGivenAway, type JettonSpending, readJettonSpending } from '@/ton/contracts/jettonTransfer';
import { readLiquidWithdrawal } from '@/ton/contracts/liquidPool';
import { parseBody } from '@/ton/messageBody';
import { addressKey } from '../cache/addressKey';
import type { JettonMasterState } from '../jettons/masterState';
import { getLiquidStakingAddress } from '../parties/knownPools';
import { type Operation, resolveOperation } from '../transfers/resolveOperation';
import type { StoredMessage, StoredTransaction } from './transactionRecords';

/** Nanotons: more than a token transfer should need. */
const USUAL_GAS = 200_000_000n;

export interface HeldJetton {
  master: JettonMasterState;
  isScam: boolean;
  isVerified: boolean;
}

/** All that is known beside an entry when it is made ready for display. */
export interface FormatContext {
  /** In the network's friendly form. */
  owner: string;
  network: Network;
  /** The owner's jettons, by master and by jetton wallet in the network's friendly form. */
  jettons: Readonly<Record<string, HeldJetton>>;
  /** Takes the fee of gasless transfers. In the network's friendly form. */
  relay: string | null;
}

/** By the owner's jetton wallet. A master moves none of the owner's tokens, but for the liquid pool, which takes its shares. */
export function heldJetton(address: Address | string, { jettons, network }: FormatContext): HeldJetton | undefined {
  const key = addressKey(address, network);
  const held = jettons[key];
  const isMaster = held && addressKey(held.master.address, network) === key;
  return isMaster && key !== addressKey(getLiquidStakingAddress(network.isTestnet), network) ? undefined : held;
}

/** One outgoing message, ready for display. */
export interface PreparedMessage {
  /** Among all of the transaction's messages. */
  index: number;
  /** "relayed" pays the relay. */
  type: 'message' | 'relayed';
  /** Where the message itself goes. */
  address: Address;
  addressString: string;
  /** With its unit. Empty when nothing moves. */
  amountString: string;
  jettonMaster: JettonMasterState | null;
  /** What leaves of the owner's tokens, in base units. */
  tokens: bigint | null;
  /** The nanotons that others get. Null when that is tokens alone. */
  amount: bigint | null;
  /** The nanotons that tokens need on their way. */
  gas: { amount: bigint; unusual: boolean } | null;
  operation: Operation;
  /** For tokens, their recipient. */
  target: Address;
  friendlyTarget: string;
}

/** What a message has a jetton wallet of the owner's give away. Null for any other body, and for one that is cut off. */
function spendingOf(body: Cell, { master }: HeldJetton): JettonSpending | null {
  try {
    const spending = readJettonSpending(body);
    // What their time lock held comes to the owner.
    const isOwn = spending?.kind === 'usdeWithdrawal' && spending.destination.equals(Address.parse(master.address));
    return isOwn ? null : spending;
  } catch {
    return null;
  }
}

/** How many of the owner's shares a message has the liquid pool take. Null also for one that takes all, however many. */
function sharesIn(body: Cell, address: Address, { isTestnet }: Network): bigint | null {
  if (!address.equals(getLiquidStakingAddress(isTestnet))) return null;
  try {
    return readLiquidWithdrawal(body)?.amount ?? null;
  } catch {
    return null;
  }
}

/** How many nanotons others get beside the tokens. What goes back to the relay was the relay's. */
function givenWith(
  spending: JettonSpending,
  value: bigint,
  { isVerified }: HeldJetton,
  { owner, network, relay }: FormatContext,
): bigint {
  const { responseDestination: rest } = spending;
  const isRelayed = rest && addressKey(rest, network) === relay;
  const given = isRelayed ? 0n : coinsGivenAway(spending, value, Address.parse(owner));
  // A stranger's jetton may keep what it should send back.
  return !isVerified && value - given > USUAL_GAS ? value : given;
}

const withTokens = (sent: Operation, amount: bigint): Operation => ({
  ...sent,
  items: [{ kind: 'token', amount: `${amount}` }, ...sent.items],
});

/** Tokens can leave by more than a transfer. */
function operationOf(sent: Operation, spending: JettonSpending | null, { isTestnet }: Network): Operation {
  if (!spending || spending.kind === 'transfer') return sent;
  const { items } = withTokens(sent, spending.amount);
  return spending.destination
    ? { ...sent, items, address: spending.destination.toString({ testOnly: isTestnet }) }
    : { ...sent, items, op: { res: 'known.burn' } };
}

/** The internal ones among a transaction's messages. One that can't be read is left out. */
export const prepareMessages = (messages: readonly StoredMessage[], context: FormatContext): PreparedMessage[] =>
  messages.flatMap(({ info, body }, index) => {
    if (info.type !== 'internal') return [];
    try {
      const { network, relay } = context;
      const address = Address.parse(info.dest);
      const [cell, value] = [Cell.fromBase64(body), BigInt(info.value)];
      const jetton = heldJetton(address, context);
      const spending = jetton ? spendingOf(cell, jetton) : null;
      const resolved = resolveOperation({ account: address, amount: value, body: parseBody(cell) }, network.isTestnet);
      const shares = jetton ? sharesIn(cell, address, network) : null;
      const named = shares === null ? operationOf(resolved, spending, network) : withTokens(resolved, shares);
      // Whoever is no jetton wallet of the owner's keeps the coins, whomever the message names.
      const operation = jetton ? named : { ...named, address: addressKey(address, network) };
      const [first] = operation.items;
      const tokens = jetton && first?.kind === 'token' ? BigInt(first.amount) : null;
      const given = jetton && spending ? givenWith(spending, value, jetton, context) : value;
      const gas = value - given;
      const inTokens = tokens && `${fromBnWithDecimals(tokens, jetton?.master.decimals ?? 9)} ${jetton?.master.symbol}`;
      return {
        index,
        type: named.address === relay ? 'relayed' : 'message',
        address,
        addressString: info.dest,
        amountString: inTokens || (value ? `${fromNano(value)} REZA` : ''),
        jettonMaster: jetton?.master ?? null,
        tokens,
        amount: tokens === null || ((spending || shares !== null) && given) ? given : null,
        gas: spending ? { amount: gas, unusual: gas > USUAL_GAS } : null,
        operation,
        target: Address.parse(operation.address),
        friendlyTarget: operation.address,
      };
    } catch (error) {
      captureError(error, 'prepareMessages:parseMessage');
      return [];
    }
  });

/** The messages of a transaction. The relay's fee is only in what the relay has delivered: anybody else may name it. */
export const messagesOf = ({ parsed, outMessages }: StoredTransaction, context: FormatContext): PreparedMessage[] =>
  prepareMessages(outMessages, parsed.kind === 'in' ? context : { ...context, relay: null });

import { captureError } from '@/core/log';
import { fromBnWithDecimals } from '@/core/money/amounts';
import type { Network } from '@/core/network';
import { Address } from '@/ton/address';
import { Cell } from '@/ton/cell/Cell';
import { fromNano } from '@/ton/coins';
import {
  type JettonSpending,
  type PaidMessage,
  readJettonSpending,
  shareOut,
  USUAL_GAS,
} from '@/ton/contracts/jettonTransfer';
import { readLiquidOwner, readLiquidWithdrawal } from '@/ton/contracts/liquidPool';
import { readNftTransfer } from '@/ton/contracts/nftTransfer';
import { parseBody } from '@/ton/messageBody';
import { addressKey } from '../cache/addressKey';
import { passesCoinsOn } from '../jettons/known';
import type { JettonMasterState } from '../jettons/masterState';
import { getLiquidStakingAddress } from '../parties/knownPools';
import { type Operation, resolveOperation } from '../transfers/resolveOperation';
import type { SentTokens } from './sentTokens';
import type { StoredMessage, StoredTransaction } from './transactionRecords';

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
  /** The owner's. */
  sentTokens?: readonly SentTokens[];
}

/** It gives shares for coins, and is also their master. */
export const isLiquidPool = (address: Address | string, network: Network): boolean =>
  addressKey(address, network) === addressKey(getLiquidStakingAddress(network.isTestnet), network);

/** By the owner's jetton wallet. A master moves none of the owner's tokens. */
export function heldJetton(address: Address | string, { jettons, network }: FormatContext): HeldJetton | undefined {
  const key = addressKey(address, network);
  const held = jettons[key];
  return held && addressKey(held.master.address, network) === key ? undefined : held;
}

/** What one receiver gets by an outgoing message, ready for display. */
export interface PreparedMessage {
  /** Among all of the transaction's messages. */
  index: number;
  /** Of all that a transaction has, only this one has it. */
  key: string;
  /** Coins that a payment in tokens leaves over. The one before it says all else of the message. */
  isRest: boolean;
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
  /** The nanotons that this receiver gets. Null when that is tokens alone. */
  amount: bigint | null;
  /** The nanotons that tokens need on their way. */
  gas: { amount: bigint; unusual: boolean } | null;
  operation: Operation;
  /** For tokens, their recipient. */
  target: Address;
  friendlyTarget: string;
}

/** Anybody can have a body written, and in whatever way: what can't be read says nothing. */
function orNull<Answer>(read: () => Answer): Answer | null {
  try {
    return read();
  } catch {
    return null;
  }
}

/** What their time lock held comes to the owner. */
const isRelease = (spending: JettonSpending, { master }: HeldJetton) =>
  spending.kind === 'usdeWithdrawal' && spending.destination.equals(Address.parse(master.address));

const withTokens = (sent: Operation, amount: bigint): Operation => ({
  ...sent,
  items: [{ kind: 'token', amount: `${amount}` }, ...sent.items.filter(({ kind }) => kind === 'ton')],
});

type Paid = PaidMessage<{ address: Address }>;

/** How the coins that go with tokens are shared out. */
const asksOf = (spending: JettonSpending, { master, isVerified }: HeldJetton, network: Network): Paid['asks'] => ({
  ...spending,
  recipient: spending.destination && { address: spending.destination },
  isReliable: passesCoinsOn(spending, { master: addressKey(master.address, network), isVerified }, network),
  // The recipient's contract may keep what is for nobody. The history doesn't know its address.
  rest: { address: spending.responseDestination ?? Address.parse(master.address) },
});

/** Who has it by now isn't in the history: its contract stands with the coins. */
function asksOfNft(body: Cell): Paid['asks'] | null {
  const transfer = orNull(() => readNftTransfer(body));
  return transfer && { ...transfer, recipient: null, isReliable: false, rest: null };
}

function readMessage({ info, body }: StoredMessage, index: number, context: FormatContext) {
  if (info.type !== 'internal') return [];
  try {
    const { network, relay } = context;
    const [owner, address] = [Address.parse(context.owner), Address.parse(info.dest)];
    const [cell, coins] = [Cell.fromBase64(body), BigInt(info.value)];
    const isPool = isLiquidPool(address, network);
    // What the pool does, it may do for somebody else.
    const booked = isPool ? orNull(() => readLiquidOwner(cell)) : null;
    // It takes its shares itself. How many all of them were is written nowhere.
    const shares = (booked && orNull(() => readLiquidWithdrawal(cell))?.amount) || undefined;
    const jetton = shares ? context.jettons[addressKey(address, network)] : heldJetton(address, context);
    const asked = orNull(() => readJettonSpending(cell));
    const spending = jetton && !shares && asked && !isRelease(asked, jetton) ? asked : null;
    const taken = shares ?? spending?.amount;
    const said = parseBody(cell);
    // Any other payload for a jetton wallet takes no tokens, whatever it names.
    const isIdle = jetton && taken === undefined && said?.type === 'payload';
    const message = { account: address, amount: coins, body: isIdle ? null : said };
    const resolved = resolveOperation(message, network.isTestnet);
    const named: Operation = asked?.kind === 'burn' ? { ...resolved, op: { res: 'known.burn' } } : resolved;
    const operation = jetton && taken !== undefined ? withTokens(named, taken) : named;
    const rest = spending?.responseDestination;
    const asks = jetton ? spending && asksOf(spending, jetton, network) : asksOfNft(cell);
    const paid: Paid = {
      coins,
      // What goes back to the relay was the relay's.
      payer: rest && addressKey(rest, network) === relay ? rest : owner,
      target: { address: booked && !booked.equals(owner) ? booked : address },
      asks: asks ?? undefined,
    };
    return [{ index, address, addressString: info.dest, jetton, operation, paid }];
  } catch (error) {
    captureError(error, 'prepareMessages:parseMessage');
    return [];
  }
}

/** The internal ones among a transaction's messages, each receiver's apart. One that can't be read is left out. */
export function prepareMessages(messages: readonly StoredMessage[], context: FormatContext): PreparedMessage[] {
  const { network, relay } = context;
  const read = messages.flatMap((message, index) => readMessage(message, index, context));
  const shares = shareOut(read.map(({ paid }) => paid));
  return read.flatMap(({ index, address, addressString, jetton, operation, paid }, position) => {
    // Coins that go with an NFT count among the small change, and stay in its row all the same.
    const { gains, gas } = jetton ? shares[position]! : { gains: [paid], gas: 0n };
    const [item] = operation.items;
    const tokens = jetton && item?.kind === 'token' ? BigInt(item.amount) : null;
    const inTokens = tokens && `${fromBnWithDecimals(tokens, jetton?.master.decimals ?? 9)} ${jetton?.master.symbol}`;
    return gains.map(({ target: { address: target }, coins }, part): PreparedMessage => {
      const friendlyTarget = addressKey(target, network);
      const gain = {
        index,
        key: part ? `${index}.${part}` : `${index}`,
        isRest: part > 0,
        type: 'message',
        address,
        addressString,
        amountString: coins ? `${fromNano(coins)} REZA` : '',
        jettonMaster: null,
        tokens: null,
        amount: coins,
        gas: null,
        operation: { address: friendlyTarget, items: [{ kind: 'ton', amount: `${coins}` }] },
        target,
        friendlyTarget,
      } satisfies PreparedMessage;
      if (gain.isRest) return gain;
      return {
        ...gain,
        type: operation.address === relay ? 'relayed' : 'message',
        amountString: inTokens || gain.amountString,
        jettonMaster: jetton?.master ?? null,
        tokens,
        amount: tokens === null || coins ? coins : null,
        gas: gas ? { amount: gas, unusual: gas > USUAL_GAS } : null,
        operation: { ...operation, address: friendlyTarget },
      };
    });
  });
}

/** The messages of a transaction. The relay's fee is only in what the relay has delivered: anybody else may name it. */
export const messagesOf = ({ parsed, outMessages }: StoredTransaction, context: FormatContext): PreparedMessage[] =>
  prepareMessages(outMessages, parsed.kind === 'in' ? context : { ...context, relay: null });

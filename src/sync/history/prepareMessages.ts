import { captureError } from '@/core/log';
import { fromBnWithDecimals } from '@/core/money/amounts';
import type { Network } from '@/core/network';
import { Address } from '@/ton/address';
import { Cell } from '@/ton/cell/Cell';
import { fromNano } from '@/ton/coins';
import { OperationType, parseBody } from '@/ton/messageBody';
import { addressKey } from '../cache/addressKey';
import type { JettonMasterState } from '../jettons/masterState';
import { type Operation, resolveOperation } from '../transfers/resolveOperation';
import type { StoredMessage } from './transactionRecords';

const JETTON_BURN = 0x595f07bc;
/** Nanotons: more than a token transfer should need. */
const USUAL_GAS = 200_000_000n;

export interface HeldJetton {
  master: JettonMasterState;
  isScam: boolean;
  isVerified: boolean;
}

/** All that is known beside an entry when it is made ready for display. */
export interface FormatContext {
  network: Network;
  /** The owner's jettons, by master and by jetton wallet in the network's friendly form. */
  jettons: Readonly<Record<string, HeldJetton>>;
  /** Takes the fee of gasless transfers. In the network's friendly form. */
  relay: string | null;
}

export const heldJetton = (address: Address | string, { jettons, network }: FormatContext): HeldJetton | undefined =>
  jettons[addressKey(address, network)];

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
  /** Nanotons; null when the amount is one of tokens. */
  amount: bigint | null;
  /** The nanotons that travel with tokens. */
  gas: { amount: bigint; unusual: boolean } | null;
  operation: Operation;
  /** For tokens, their recipient. */
  target: Address;
  friendlyTarget: string;
}

/** The internal ones among a transaction's messages. One that can't be read is left out. */
export const prepareMessages = (messages: readonly StoredMessage[], context: FormatContext): PreparedMessage[] =>
  messages.flatMap(({ info, body }, index) => {
    if (info.type !== 'internal') return [];
    try {
      const address = Address.parse(info.dest);
      const jettonMaster = (messages.length > 1 && heldJetton(address, context)?.master) || null;
      const [cell, value] = [Cell.fromBase64(body), BigInt(info.value)];
      const { isTestnet } = context.network;
      const operation = resolveOperation({ account: address, amount: value, body: parseBody(cell) }, isTestnet);

      const spent = jettonMaster ? tokensSpent(cell) : 0n;
      const named = jettonMaster && operation.items.find(({ kind }) => kind === 'token');
      const tokens = spent || BigInt(named?.amount ?? 0);
      const inTokens = tokens && `${fromBnWithDecimals(tokens, jettonMaster?.decimals ?? 9)} ${jettonMaster?.symbol}`;
      return {
        index,
        type: operation.address === context.relay ? 'relayed' : 'message',
        address,
        addressString: info.dest,
        amountString: inTokens || (value ? `${fromNano(value)} REZA` : ''),
        jettonMaster,
        amount: tokens ? null : value,
        gas: spent ? { amount: value, unusual: value > USUAL_GAS } : null,
        operation,
        target: Address.parse(operation.address),
        friendlyTarget: operation.address,
      };
    } catch (error) {
      captureError(error, 'prepareMessages:parseMessage');
      return [];
    }
  });

/** What a transfer or a burn takes from a jetton wallet. 0 for any other body, and for one that is cut off. */
function tokensSpent(body: Cell): bigint {
  try {
    const slice = body.beginParse();
    const operation = slice.loadUint(32);
    return operation === OperationType.JettonTransfer || operation === JETTON_BURN ? slice.skip(64).loadCoins() : 0n;
  } catch {
    return 0n;
  }
}

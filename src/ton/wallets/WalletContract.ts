import { Address } from '../address';
import { beginCell } from '../cell/Builder';
import { Cell } from '../cell/Cell';
import type { ContractInit, ContractProvider, Sender, SenderArguments } from '../client/provider.types';
import { toNano } from '../coins';
import { commentBody } from '../comment';
import { internal, type Message } from '../tlb/message';
import { storeStateInit } from '../tlb/stateInit';
import { NO_EXPIRY, type Terms, type Transfer, validUntil, type WithSecretKey } from './transfer';

export interface TransferToSign extends Transfer, WithSecretKey {
  /** Of every message. */
  sendMode: number;
  /** "internal" when a relay delivers the request. Only V5 wallets take that. */
  authType?: 'external' | 'internal';
}

/** What all wallet versions share. Immutable. */
export abstract class WalletContract {
  readonly address: Address;
  /** How many messages one request can carry. */
  readonly maxMessages: number = 4;
  /** Send mode of a sender's messages unless they bring their own: fees are paid apart from the amounts. */
  protected readonly senderMode: number = 1;

  constructor(
    workchain: number,
    readonly publicKey: Uint8Array,
    readonly init: ContractInit,
  ) {
    if (publicKey.length !== 32) throw new Error('A public key has 32 bytes');
    const state = beginCell().storeWritable(storeStateInit(init)).endCell();
    this.address = new Address(workchain, state.hash());
  }

  /** The signed request: the body of an external message to the wallet. Each version declares what it takes. */
  abstract createTransfer(args: never): Cell | Promise<Cell>;

  /** The signed request that has these messages sent in their order, whatever the version. Raises for too many. */
  abstract signTransfer(transfer: TransferToSign): Cell;

  /** Unix seconds after which a request signed on these terms is refused. Null when it never is. */
  expiryOf(terms: Terms): number | null {
    const expiry = validUntil(terms);
    return expiry === NO_EXPIRY ? null : expiry;
  }

  /** Nanotons. */
  async getBalance(provider: ContractProvider): Promise<bigint> {
    return (await provider.getState()).balance;
  }

  /** The number that the next request must carry. 0 until the wallet is deployed. */
  getSeqno(provider: ContractProvider): Promise<number> {
    return seqnoByGetMethod(provider);
  }

  /** Posts a signed request. */
  async send(provider: ContractProvider, request: Cell): Promise<void> {
    await provider.external(request);
  }

  /** Sends one message at a time from this wallet. */
  sender(provider: ContractProvider, secretKey: Uint8Array): Sender {
    return {
      address: this.address,
      send: async (args) => {
        const seqno = await this.getSeqno(provider);
        const sendMode = args.sendMode ?? this.senderMode;
        await this.send(provider, this.signTransfer({ seqno, secretKey, sendMode, messages: [messageToSend(args)] }));
      },
    };
  }
}

/** Raises when the wallet's data show another number: one of the two answers is out of date, or about another account. */
export async function seqnoByGetMethod(provider: ContractProvider): Promise<number> {
  const { state } = await provider.getState();
  if (state.type !== 'active') return 0;
  const seqno = (await provider.get('seqno', [])).stack.readNumber();
  const data = Cell.fromBoc(state.data ?? new Uint8Array());
  // It stands first, and in W5 after one bit.
  if (![0, 1].some((place) => data.beginParse().skip(place).loadUint(32) === seqno))
    throw new Error('The answers contradict each other');
  return seqno;
}

export async function isActive(provider: ContractProvider): Promise<boolean> {
  return (await provider.getState()).state.type === 'active';
}

function messageToSend({ to, value, bounce, body, init, extracurrency }: SenderArguments): Message {
  return internal({
    to: typeof to === 'string' ? Address.parse(to) : to,
    value: typeof value === 'string' ? toNano(value) : value,
    bounce: bounce ?? true,
    body: typeof body === 'string' ? commentBody(body) : body,
    init,
    extracurrency,
  });
}

import type { Address } from '../address';
import { type Builder, beginCell } from '../cell/Builder';
import type { Cell } from '../cell/Cell';
import type { ContractProvider } from '../client/provider.types';
import type { Message } from '../tlb/message';
import type { OutActionSendMsg, OutActionV5 } from './outActions';
import {
  packSignatureToTail,
  type Signing,
  signPayload,
  type Terms,
  validUntil,
  type WithSecretKey,
  type WithSigner,
} from './transfer';
import { isActive, type TransferToSign, WalletContract } from './WalletContract';

export const OpCodes = {
  auth_extension: 0x6578746e,
  auth_signed_external: 0x7369676e,
  auth_signed_internal: 0x73696e74,
} as const;

/** A request under the wallet's own signature. */
export interface SignedRequest extends Terms {
  /** "internal" when it travels in someone else's message, such as a relay's that pays for the gas. */
  authType?: 'external' | 'internal';
}

/** A request from one of the wallet's extensions, whose address stands for a signature. */
export interface ExtensionRequest {
  authType: 'extension';
  queryId?: number | bigint | null;
}

export type WalletRequest = (SignedRequest & Signing) | ExtensionRequest;

interface Messages {
  messages: readonly Message[];
  sendMode: number;
}

type Extension = { extensionAddress: Address };
export type Actions = { actions: readonly OutActionV5[] };

/** Wallets that others can be allowed to use, and that take many messages in one request. */
export abstract class WalletContractV5 extends WalletContract {
  static readonly OpCodes = OpCodes;

  override readonly maxMessages = 255;

  /** Fees are paid apart from the amounts, and a message that fails does not hold up the request. */
  protected override readonly senderMode = 3;

  /** The signed cell; with a signer, a promise of it. */
  abstract createRequest(args: WalletRequest & Actions): Cell | Promise<Cell>;

  createTransfer(args: Messages & SignedRequest & WithSecretKey): Cell;
  createTransfer(args: Messages & SignedRequest & WithSigner): Promise<Cell>;
  createTransfer(args: Messages & ExtensionRequest): Cell;
  createTransfer(args: Messages & WalletRequest): Cell | Promise<Cell> {
    return this.createRequest({ ...args, actions: this.createActions(args) });
  }

  signTransfer(transfer: TransferToSign): Cell {
    return this.createTransfer(transfer);
  }

  createActions({ messages, sendMode }: Messages): OutActionSendMsg[] {
    return messages.map((outMsg) => ({ type: 'sendMsg', mode: sendMode, outMsg }));
  }

  createAddExtension(args: WalletRequest & Extension): Cell | Promise<Cell> {
    return this.createRequest({ ...args, actions: [{ type: 'addExtension', address: args.extensionAddress }] });
  }

  createRemoveExtension(args: WalletRequest & Extension): Cell | Promise<Cell> {
    return this.createRequest({ ...args, actions: [{ type: 'removeExtension', address: args.extensionAddress }] });
  }

  async sendTransfer(provider: ContractProvider, args: Messages & WalletRequest): Promise<void> {
    await this.send(provider, await this.createRequest({ ...args, actions: this.createActions(args) }));
  }

  async sendAddExtension(provider: ContractProvider, args: WalletRequest & Extension): Promise<void> {
    await this.send(provider, await this.createAddExtension(args));
  }

  async sendRemoveExtension(provider: ContractProvider, args: WalletRequest & Extension): Promise<void> {
    await this.send(provider, await this.createRemoveExtension(args));
  }

  /** Dictionary of the addresses that may use the wallet without its key. */
  async getExtensions(provider: ContractProvider): Promise<Cell | null> {
    if (!(await isActive(provider))) return null;
    return (await provider.get('get_extensions', [])).stack.readCellOpt();
  }
}

export function checkActionCount(actions: readonly OutActionV5[]): void {
  if (actions.length > 255) throw new Error('Maximum number of OutActions in a single request is 255');
}

/** A request under the wallet's own signature. Each version writes its wallet id and its actions in a form of its own. */
export function createSignedRequest(
  args: SignedRequest & Signing,
  storeWalletId: (builder: Builder) => void,
  storeActions: (builder: Builder) => void,
): Cell | Promise<Cell> {
  const request = beginCell()
    .storeUint(args.authType === 'internal' ? OpCodes.auth_signed_internal : OpCodes.auth_signed_external, 32)
    .storeWritable(storeWalletId)
    .storeUint(validUntil(args), 32)
    .storeUint(args.seqno, 32)
    .storeWritable(storeActions);
  return signPayload(args, request, packSignatureToTail);
}

/*
 * Makes the wallet classes from V1 to V4 with two factories: one for versions where a key has a
 * single wallet, one for versions with wallet ids. Each constructor writes the initial data cell
 * and hands it with the code to the base class. Requests run from `createTransfer` or
 * `signTransfer` into the builder given to the factory, which fixes the request layout, so a
 * version's class needs little or no body. `seqnoInData` reads back the first field that the
 * constructors write.
 */
import { beginCell } from '../cell/Builder';
import { Cell } from '../cell/Cell';
import type { ContractProvider } from '../client/provider.types';
import { type WalletCode, walletCode } from './codes';
import {
  createWalletTransferV1,
  createWalletTransferV2,
  createWalletTransferV3,
  createWalletTransferV4,
  type Signing,
  type SingleTransfer,
  type Transfer,
  type WithSecretKey,
  type WithSigner,
} from './transfer';
import { type TransferToSign, WalletContract } from './WalletContract';

/** 1 unless given: fees are paid apart from the amounts. */
type Mode = { sendMode?: number | null };

interface Owner {
  workchain: number;
  publicKey: Uint8Array;
}

/** V1 and V2: one wallet for each key. */
const keyWallet = <Args extends object>(
  code: WalletCode,
  build: (args: Args & { sendMode: number }) => Cell,
  fromList: (transfer: TransferToSign) => Args,
) =>
  class Wallet extends WalletContract {
    constructor(
      readonly workchain: number,
      publicKey: Uint8Array,
    ) {
      // A contract's address is the hash of its initial code and data, so changing the order or
      // width of these fields gives the same key another address.
      const data = beginCell().storeUint(0, 32).storeBytes(publicKey).endCell();
      super(workchain, publicKey, { code: walletCode(code), data });
    }

    // With a return type, the compiler would lose what `createTransfer` takes in each version.
    static create({ workchain, publicKey }: Owner) {
      return new this(workchain, publicKey);
    }

    createTransfer(args: Args & Mode): Cell {
      // `??` keeps a send mode of 0, and setting it after the spread replaces a null or undefined
      // in `args`.
      return build({ ...args, sendMode: args.sendMode ?? 1 });
    }

    signTransfer(transfer: TransferToSign): Cell {
      // `fromList` gives the shape this version's builder takes. For V1 that shape has no send
      // mode, so it is added again here.
      return build({ ...fromList(transfer), sendMode: transfer.sendMode });
    }

    async sendTransfer(provider: ContractProvider, args: Args & Mode): Promise<void> {
      await this.send(provider, this.createTransfer(args));
    }
  };

type SubwalletBuild = (args: Transfer & Signing & { sendMode: number; walletId: number }) => Cell | Promise<Cell>;

/** From V3 on, a key has one wallet for each wallet id. */
const subwallet = (code: WalletCode, build: SubwalletBuild) =>
  class Wallet extends WalletContract {
    readonly walletId: number;

    constructor(
      readonly workchain: number,
      publicKey: Uint8Array,
      walletId?: number | null,
    ) {
      // Without an id, workchain 0 gives 698983191 and workchain -1 gives 698983190. An id of 0
      // counts as given.
      const id = walletId ?? 698983191 + workchain;
      // The sequence number must stay first, as `seqnoInData` reads the first 32 bits.
      const data = beginCell().storeUint(0, 32).storeUint(id, 32).storeBytes(publicKey);
      if (code === 'v4R2') data.storeBit(false); // no plugins
      super(workchain, publicKey, { code: walletCode(code), data: data.endCell() });
      this.walletId = id;
    }

    static create({ workchain, publicKey, walletId }: Owner & { walletId?: number | null }): Wallet {
      return new this(workchain, publicKey, walletId);
    }

    createTransfer(args: Transfer & Mode & WithSecretKey): Cell;
    createTransfer(args: Transfer & Mode & WithSigner): Promise<Cell>;
    createTransfer(args: Transfer & Mode & Signing): Cell | Promise<Cell> {
      // The wallet's own id comes after the spread, so a request matches the id in its data.
      return build({ ...args, sendMode: args.sendMode ?? 1, walletId: this.walletId });
    }

    signTransfer(transfer: TransferToSign): Cell {
      // The transfer carries a secret key, so the first overload applies and the result is a cell,
      // not a promise.
      return this.createTransfer(transfer);
    }

    async sendTransfer(provider: ContractProvider, args: Transfer & Mode & WithSecretKey): Promise<void> {
      await this.send(provider, this.createTransfer(args));
    }
  };

function singleTransfer({ seqno, secretKey, messages }: TransferToSign): SingleTransfer & WithSecretKey {
  // Throws instead of dropping messages. An empty list gives an undefined message, and the request
  // then holds only the sequence number.
  if (messages.length > 1) throw new Error('Maximum number of messages in a single transfer is 1');
  return { seqno, secretKey, message: messages[0] };
}

const v1 = (code: WalletCode) =>
  class Wallet extends keyWallet(code, createWalletTransferV1, singleTransfer) {
    override readonly maxMessages = 1;

    /** Its requests have no room for a time. */
    override expiryOf(): null {
      return null;
    }
  };

const v2 = (code: WalletCode) => keyWallet<Transfer & WithSecretKey>(code, createWalletTransferV2, (list) => list);

export async function seqnoInData(provider: ContractProvider): Promise<number> {
  const { state } = await provider.getState();
  // Data that is missing or not active counts as 0 requests. This suits only data that opens with
  // the sequence number; V5R1 has a bit before it.
  return state.type === 'active' && state.data ? Cell.fromBoc(state.data).beginParse().loadUint(32) : 0;
}

export class WalletContractV1R1 extends v1('v1R1') {
  /** This version has no get-methods. */
  override getSeqno(provider: ContractProvider): Promise<number> {
    return seqnoInData(provider);
  }
}
export class WalletContractV1R2 extends v1('v1R2') {}
export class WalletContractV1R3 extends v1('v1R3') {}
export class WalletContractV2R1 extends v2('v2R1') {}
export class WalletContractV2R2 extends v2('v2R2') {}
export class WalletContractV3R1 extends subwallet('v3R1', createWalletTransferV3) {}
export class WalletContractV3R2 extends subwallet('v3R2', createWalletTransferV3) {}
/** V4R2, the standard wallet. */
export class WalletContractV4 extends subwallet('v4R2', createWalletTransferV4) {}

/** The versions before V4, the oldest first. */
export const versionsBeforeV4 = [
  WalletContractV1R1,
  WalletContractV1R2,
  WalletContractV1R3,
  WalletContractV2R1,
  WalletContractV2R2,
  WalletContractV3R1,
  WalletContractV3R2,
];

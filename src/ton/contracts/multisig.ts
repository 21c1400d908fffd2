/*
 * Creates, finds and uses a multisig wallet. For a new one the owners' keys become a dictionary,
 * the dictionary goes into the initial data, and code and data together give the address. For a
 * deployed one `fromAddress` goes the other way and reads the owners back from the account. Orders
 * are signed for one owner's index and leave as external messages through a provider, either the
 * wallet's own or one given with the call.
 */
import { Address } from '../address';
import { concatBytes, equalBytes } from '../bytes';
import { beginCell } from '../cell/Builder';
import { Cell } from '../cell/Cell';
import type { Contract, ContractInit, ContractProvider, Sender } from '../client/provider.types';
import { sign } from '../keys/sign';
import { bytes, uint } from '../tlb/codecs';
import { Dictionary } from '../tlb/dictionary';
import { storeStateInit } from '../tlb/stateInit';
import type { MultisigOrder } from './multisigOrder';

const payFeesSeparatelyAndIgnoreErrors = 1 + 2;

/** Either API client. */
interface Client {
  provider(address: Address, init?: ContractInit | null): ContractProvider;
}

export interface MultisigWalletOptions {
  /** Of a wallet that exists. Otherwise it follows from the code and the owners. */
  address?: Address;
  /** The contract's code, which a new wallet needs. */
  code?: Cell;
  provider?: ContractProvider;
  client?: Client;
}

/** A wallet whose orders need the signatures of `k` owners. */
export class MultisigWallet implements Contract {
  /** By index: the public key and one byte. */
  readonly owners: Dictionary<number, Uint8Array>;
  /**
   * Null without the code; `deployInternal` then refuses to send.
   */
  readonly init: ContractInit | null;
  readonly address: Address;
  readonly provider: ContractProvider | null;

  /** @param publicKeys - of the owners 0, 1, 2 and so on, or by their indexes */
  constructor(
    publicKeys: readonly Uint8Array[] | ReadonlyMap<number, Uint8Array>,
    readonly workchain: number,
    readonly walletId: number,
    readonly k: number,
    { address, code, provider, client }: MultisigWalletOptions = {},
  ) {
    // Keys of 8 bits allow the indexes 0 to 255. An entry is the 32 bytes of the public key and a
    // zero byte.
    this.owners = new Dictionary(uint(8), bytes(33));
    for (const [index, publicKey] of publicKeys.entries()) {
      this.owners.set(index, concatBytes(publicKey, new Uint8Array(1)));
    }
    // The order matters: the data needs the owners filled in above, the address needs `init`, and
    // the client's provider needs both. Without code, an address must be given, or the next line
    // raises.
    this.init = code ? { code, data: this.#initialData() } : null;
    this.address = address ?? contractAddress(workchain, this.init);
    this.provider = provider ?? client?.provider(this.address, this.init) ?? null;
  }

  /** Reads the owners of a deployed wallet. */
  static async fromAddress(
    address: Address,
    options: { provider?: ContractProvider; client?: Client; code?: Cell },
  ): Promise<MultisigWallet> {
    const provider = options.provider ?? options.client?.provider(address);
    if (!provider) {
      throw new Error('Either provider or client must be specified');
    }
    const { state } = await provider.getState();
    if (state.type !== 'active' || !state.data) {
      throw new Error('Contract must be active');
    }
    const data = Cell.fromBoc(state.data).beginParse();
    const walletId = data.loadUint(32);
    // The 8 bits passed over are the number of owners, which the dictionary shows by itself. The
    // 64 bits skipped next are the ones that `#initialData` sets to zero.
    const k = data.skip(8).loadUint(8);
    // Orders name their signers by index, and the indexes may have gaps.
    const owners = Dictionary.load(data.skip(64), uint(8), bytes(33));
    const publicKeys = new Map(Array.from(owners, ([index, entry]) => [index, entry.slice(0, 32)]));
    // The address is handed on as given, so it isn't derived again, even when `options` brings the
    // code.
    return new MultisigWallet(publicKeys, address.workChain, walletId, k, { ...options, address, provider });
  }

  /** The provider adds the initial state. */
  async deployExternal(provider?: ContractProvider): Promise<void> {
    await this.#use(provider).external(Cell.EMPTY);
  }

  async deployInternal(sender: Sender, value = 1_000_000_000n): Promise<void> {
    if (!this.init) {
      throw new Error('A new multisig wallet needs its code');
    }
    await sender.send({
      to: this.address,
      value,
      init: this.init,
      body: Cell.EMPTY,
      bounce: true,
      sendMode: payFeesSeparatelyAndIgnoreErrors,
    });
  }

  async sendOrder(order: MultisigOrder, secretKey: Uint8Array, provider?: ContractProvider): Promise<void> {
    // The second half of the 64-byte secret key is the public key. A key that is no owner's raises
    // here, before anything is signed or sent.
    const ownerIndex = this.getOwnerIdByPubkey(secretKey.slice(32));
    // The signed cell holds the index and the signatures gathered so far. A signature added to the
    // order afterwards changes the hash, and this one no longer fits.
    const signature = sign(order.toCell(ownerIndex).hash(), secretKey);
    await this.sendOrderWithoutSecretKey(order, signature, ownerIndex, provider);
  }

  /**
   * For a signature made elsewhere. It must be over the hash of `order.toCell(ownerIndex)` with
   * the same index and the same gathered signatures, because the cell is built anew here. Nothing
   * checks it before sending.
   */
  async sendOrderWithoutSecretKey(
    order: MultisigOrder,
    signature: Uint8Array,
    ownerIndex: number,
    provider?: ContractProvider,
  ): Promise<void> {
    const request = order.toCell(ownerIndex).beginParse();
    await this.#use(provider).external(beginCell().storeBytes(signature).storeSlice(request).endCell());
  }

  getOwnerIdByPubkey(publicKey: Uint8Array): number {
    for (const [index, entry] of this.owners) {
      if (equalBytes(entry.slice(0, 32), publicKey)) {
        return index;
      }
    }
    throw new Error('public key is not an owner');
  }

  /**
   * A provider given with the call goes before the wallet's own.
   */
  #use(provider: ContractProvider | undefined): ContractProvider {
    const found = provider ?? this.provider;
    if (!found) {
      throw new Error('you must specify provider if there is no such property in MultisigWallet instance');
    }
    return found;
  }

  /**
   * Must match what `fromAddress` reads: 32 + 8 + 8 + 64 = 112 bits, then the owners. The address
   * is derived from this cell, so any change in the layout moves new wallets to other addresses.
   */
  #initialData(): Cell {
    return beginCell()
      .storeUint(this.walletId, 32)
      .storeUint(this.owners.size, 8)
      .storeUint(this.k, 8)
      .storeUint(0, 64)
      .storeWritable((builder) => this.owners.store(builder))
      .storeBit(0) // no pending orders
      .endCell();
  }
}

/**
 * The hash of the initial state is the account's part of the address. The same code, owners,
 * `walletId` and `k` therefore give the same hash, and another `walletId` gives the same owners a
 * separate wallet.
 */
function contractAddress(workchain: number, init: ContractInit | null): Address {
  if (!init) {
    throw new Error('A new multisig wallet needs its code');
  }
  return new Address(workchain, beginCell().storeWritable(storeStateInit(init)).endCell().hash());
}

/*
 * Collects signatures over one fixed payload cell and writes both out as the cell that an owner
 * sends. The builder gathers messages, and build() wraps them with the wallet id and query id into
 * a payload. The order then gains signatures through sign, addSignature or unionSignatures until
 * toCell is called. The payload is read-only because sign and addSignature work on its hash.
 */
import { beginCell } from '../cell/Builder';
import type { Cell } from '../cell/Cell';
import type { Slice } from '../cell/Slice';
import { sign, verify } from '../keys/sign';
import { type Message, storeMessageRelaxed } from '../tlb/message';
import type { MultisigWallet } from './multisig';

/** Messages that owners of a multisig wallet sign one by one. */
export class MultisigOrder {
  /** By owner index. */
  readonly signatures = new Map<number, Uint8Array>();

  private constructor(readonly payload: Cell) {}

  static fromPayload(payload: Cell): MultisigOrder {
    return new MultisigOrder(payload);
  }

  /** Reads the signatures and the payload after them. */
  static fromCell(cell: Cell): MultisigOrder {
    const slice = cell.beginParse();
    const signatures = new Map<number, Uint8Array>();
    let node: Slice | null = slice.loadMaybeRef()?.beginParse() ?? null;
    while (node) {
      const signature = node.loadBytes(64);
      signatures.set(node.loadUint(8), signature);
      const next: Cell | null = node.loadMaybeRef();
      node.endParse();
      node = next?.beginParse() ?? null;
    }
    // What is left of the slice after the list's reference is the payload, so the list has to be
    // read first. If an index occurs twice, the node further down the list wins.
    const order = new MultisigOrder(slice.asCell());
    for (const [index, signature] of signatures) {
      order.signatures.set(index, signature);
    }
    return order;
  }

  addSignature(ownerIndex: number, signature: Uint8Array, wallet: MultisigWallet): void {
    const owner = wallet.owners.get(ownerIndex);
    if (!owner || !verify(this.payload.hash(), signature, owner.slice(0, 32))) {
      throw new Error('invalid signature');
    }
    this.signatures.set(ownerIndex, signature);
  }

  /** Gives the hash that was signed. */
  sign(ownerIndex: number, secretKey: Uint8Array): Uint8Array {
    const hash = this.payload.hash();
    this.signatures.set(ownerIndex, sign(hash, secretKey));
    return hash;
  }

  /** Takes over the other order's signatures; they win. */
  unionSignatures(other: MultisigOrder): void {
    // Nothing here compares the payloads: both orders must hold the same one, or the signatures
    // won't match this hash.
    for (const [index, signature] of other.signatures) {
      this.signatures.set(index, signature);
    }
  }

  clearSignatures(): void {
    this.signatures.clear();
  }

  /** What the owner with this index sends. */
  toCell(ownerIndex: number): Cell {
    let list: Cell | null = null;
    // Each turn wraps the list so far, so indexes 0, 2 and 5 give a list that starts with 5 and
    // ends with 0, whatever order they were added in.
    for (const [index, signature] of [...this.signatures].sort(([a], [b]) => a - b)) {
      list = beginCell().storeBytes(signature).storeUint(index, 8).storeMaybeRef(list).endCell();
    }
    return beginCell().storeUint(ownerIndex, 8).storeMaybeRef(list).storeSlice(this.payload.beginParse()).endCell();
  }
}

export class MultisigOrderBuilder {
  readonly walletId: number;
  /** Seconds until an order expires. */
  readonly queryOffset: number;
  queryId = 0n;
  #messages = beginCell();

  constructor(walletId: number, queryOffset?: number) {
    this.walletId = walletId;
    this.queryOffset = queryOffset || 7200;
  }

  addMessage(message: Message, mode: number): void {
    if (this.#messages.refs >= 4) {
      throw new Error('only 4 refs are allowed');
    }
    // The expiry in Unix seconds fills the upper 32 bits: at 1700000000 with an offset of 7200
    // this is 1700007200 << 32. Each added message sets it anew.
    this.queryId = BigInt(Math.floor(Date.now() / 1000 + this.queryOffset)) << 32n;
    this.#messages.storeUint(mode, 8).storeRef(beginCell().storeWritable(storeMessageRelaxed(message)).endCell());
  }

  clearMessages(): void {
    this.#messages = beginCell();
  }

  build(): MultisigOrder {
    return MultisigOrder.fromPayload(
      beginCell().storeUint(this.walletId, 32).storeUint(this.queryId, 64).storeBuilder(this.#messages).endCell(),
    );
  }
}

/*
 * Checks cell hashes, depths and serialized bags against ton3-core, an independent implementation.
 * Random trees are built in both libraries side by side, then parts are pruned and wrapped in
 * Merkle proofs to exercise hashes at several levels. Further tests cover malformed exotic cells,
 * memory shared with callers, and the depth limit.
 */
import { BOC, Builder as OtherBuilder, type Cell as OtherCell } from 'ton3-core';
import { describe, expect, it } from 'vitest';
import { Address } from '../address';
import { toHex } from '../bytes';
import { beginCell } from './Builder';
import { Cell } from './Cell';

/** The same numbers in every run. */
function seeded(seed: number): (below: number) => number {
  let state = seed;
  return (below) => {
    // The sum may leave the 32-bit range; the bit operators cut it back, here and in the next
    // round.
    state = Math.imul(state ^ (state >>> 15), 0x2c1b3c6d) + 0x9e3779b9;
    return (state >>> 0) % below;
  };
}

/** A tree in which some cells are equal and some have several parents. */
function randomTree(next: (below: number) => number, count: number): { ours: Cell; theirs: OtherCell } {
  const made: { ours: Cell; theirs: OtherCell }[] = [];
  for (let i = 0; i < count; i++) {
    const ours = beginCell();
    const theirs = new OtherBuilder();
    // About a quarter of the cells get at most two bits, which makes equal cells likely. The
    // others get up to 1023.
    const bits = Array.from({ length: next(4) === 0 ? next(3) : next(1024) }, () => next(2));
    for (const bit of bits) ours.storeBit(bit);
    theirs.storeBits(bits as never);
    for (let left = Math.min(i, next(5)); left > 0; left--) {
      // Children come from the last six cells made, so no cycle can arise, and the same cell may
      // be chosen more than once.
      const ref = made[Math.max(0, i - 1 - next(6))]!;
      ours.storeRef(ref.ours);
      theirs.storeRef(ref.theirs);
    }
    made.push({ ours: ours.endCell(), theirs: theirs.cell() });
  }
  return made.at(-1)!;
}

/**
 * Builds a pruned branch: its kind, the level mask, then all hashes followed by all depths.
 * Pruning a cell of mask 0 at level 1 stores one hash and takes 16 + 256 + 16 = 288 bits. At level
 * 2, a cell of mask 1 gets mask 3 and stores the hashes of levels 0 and 1. The level has to be
 * above those already in the cell's mask.
 */
const prune = (cell: Cell, level: number): Cell => {
  const mask = cell.levelMask | (1 << (level - 1));
  const levels = [0, 1, 2].filter((below) => below === 0 || (mask & (1 << (below - 1)) && below < level));
  const builder = beginCell().storeUint(1, 8).storeUint(mask, 8);
  for (const below of levels) builder.storeBytes(cell.hash(below));
  for (const below of levels) builder.storeUint(cell.depth(below), 16);
  return builder.endCell('pruned');
};

const prove = (cell: Cell): Cell =>
  beginCell()
    .storeUint(3, 8)
    .storeBytes(cell.hash(0))
    .storeUint(cell.depth(0), 16)
    .storeRef(cell)
    .endCell('merkleProof');

/** The cell with the part at a path of reference numbers replaced. */
function replaceAt(cell: Cell, path: readonly number[], change: (cell: Cell) => Cell): Cell {
  const [step, ...rest] = path;
  if (step === undefined) return change(cell);
  // `beginParse` throws on exotic cells, so a path may lead only through ordinary ones. The cells
  // along it are rebuilt, and siblings are reused.
  const builder = beginCell().storeBits(cell.beginParse().loadBits(cell.bitLength), 0, cell.bitLength);
  for (const [i, ref] of cell.refs.entries()) builder.storeRef(i === step ? replaceAt(ref, rest, change) : ref);
  return builder.endCell();
}

/**
 * Includes the empty path, which stands for the root itself.
 */
const paths = (cell: Cell, depth: number): number[][] =>
  depth === 0 ? [[]] : [[], ...cell.refs.flatMap((ref, i) => paths(ref, depth - 1).map((path) => [i, ...path]))];

describe('cells', () => {
  it('gives the hashes and the bags that others give', () => {
    for (let seed = 1; seed <= 60; seed++) {
      const { ours, theirs } = randomTree(seeded(seed), 1 + (seed % 30));
      expect(toHex(ours.hash())).toBe(theirs.hash());
      expect(ours.depth()).toBe(theirs.depth());
      // The bags are compared byte for byte, so the checksum and the cell order have to match what
      // `toBoc` writes.
      const bag = new BOC([theirs]).toBytes({ hash_crc32: true, topological_order: 'depth-first' });
      expect(toHex(ours.toBoc())).toBe(toHex(bag));
      expect(Cell.fromBoc(bag).equals(ours)).toBe(true);
    }
  });

  it('keeps the hash of the whole tree at level 0, whatever part is pruned', () => {
    const tree = randomTree(seeded(7), 12).ours;
    for (const path of paths(tree, 3)) {
      const pruned = replaceAt(tree, path, (cell) => prune(cell, 1));
      expect(toHex(pruned.hash(0))).toBe(toHex(tree.hash()));
      expect(pruned.depth(0)).toBe(tree.depth());
      // The level of the pruned branch passes up through its ancestors; the proof around them
      // takes it off again.
      expect(pruned.level()).toBe(1);

      const proof = prove(pruned);
      expect(proof.level()).toBe(0);
      const [theirs] = BOC.from(proof.toBoc());
      expect(toHex(proof.hash())).toBe(theirs!.hash());
      expect(Cell.fromBoc(proof.toBoc()).equals(proof)).toBe(true);
    }
  });

  it('hashes a proof within a proof', () => {
    const tree = randomTree(seeded(7), 12).ours;
    const inner = replaceAt(tree, [0, 0], (cell) => prune(cell, 1));
    const around = beginCell().storeUint(5, 8).storeRef(prove(inner)).storeRef(tree).endCell();
    // Below the inner proof, what the outer one leaves out counts one level higher.
    const innerPruned = replaceAt(inner, [0], (cell) => prune(cell, 2));
    // The part cut at [0] already contains the cut at [0, 0], so its mask becomes 1 | 2 = 3 and it
    // carries two hashes. The second copy of the tree lies under the outer proof alone and is cut
    // at level 1.
    const outer = beginCell().storeUint(5, 8).storeRef(prove(innerPruned)).storeRef(prune(tree, 1)).endCell();
    expect(toHex(outer.hash(0))).toBe(toHex(around.hash()));

    const proof = prove(outer);
    const [theirs] = BOC.from(proof.toBoc());
    expect(toHex(proof.hash())).toBe(theirs!.hash());
    expect(Cell.fromBoc(proof.toBoc()).equals(proof)).toBe(true);
  });

  it('refuses exotic cells that are none', () => {
    const child = beginCell().storeUint(1, 8).endCell();
    const proof = (hash: Uint8Array, depth: number) =>
      beginCell().storeUint(3, 8).storeBytes(hash).storeUint(depth, 16).storeRef(child);
    expect(proof(child.hash(), 0).endCell('merkleProof').isExotic).toBe(true);
    // These differ from a valid cell in one respect each, such as a wrong depth or hash, a kind
    // that contradicts the first byte, a surplus bit, an empty level mask or a missing depth.
    for (const make of [
      () => proof(child.hash(), 1).endCell('merkleProof'),
      () => proof(new Uint8Array(32), 0).endCell('merkleProof'),
      () => proof(child.hash(), 0).endCell('library'),
      () => proof(child.hash(), 0).storeBit(1).endCell('merkleProof'),
      () => beginCell().storeUint(1, 8).storeUint(0, 8).endCell('pruned'),
      () => beginCell().storeUint(1, 8).storeUint(1, 8).storeUint(0, 256).endCell('pruned'),
      () => beginCell().storeUint(2, 8).storeUint(0, 255).endCell('library'),
    ]) {
      expect(make).toThrow();
    }
    expect(() => proof(child.hash(), 0).endCell('merkleProof').beginParse()).toThrow();
  });

  // Buffer is tried as well because its `slice` returns a view of the same memory, whereas that of
  // Uint8Array copies.
  it.each([Uint8Array, Buffer])('shares no memory with its callers', (Bytes) => {
    const bytes = (from: ArrayLike<number>): Uint8Array => (Bytes as typeof Uint8Array).from(from);
    const original = beginCell().storeUint(0xabcde, 20).endCell();
    const bag = bytes(original.toBoc());
    const cell = Cell.fromBoc(bag);
    expect(toHex(bag)).toBe(toHex(original.toBoc()));
    const data = bytes([1, 2, 3]);
    const builder = beginCell().storeBytes(data);
    const built = builder.endCell();
    const id = bytes(new Uint8Array(32).fill(7));
    const address = new Address(0, id);

    // Overwrites both what was passed in and what was handed out.
    for (const given of [bag, data, id, cell.hash(), cell.beginParse().loadBytes(2)]) given.fill(0);
    // Storing after `endCell` moves the builder to another slot, so `built` keeps its 24 bits
    // while the builder goes on to 27.
    builder.storeUint(7, 3);
    expect([cell.beginParse().loadUint(20), toHex(cell.hash())]).toEqual([0xabcde, toHex(original.hash())]);
    expect(address.toRawString()).toBe(`0:${'07'.repeat(32)}`);
    expect(built.beginParse().loadUint(24)).toBe(0x010203);
    expect(builder.endCell().beginParse().loadUint(27)).toBe(0x010203 * 8 + 7);
  });

  it('refuses a depth above 1024', () => {
    let cell = Cell.EMPTY;
    for (let i = 0; i < 1024; i++) cell = beginCell().storeRef(cell).endCell();
    expect(cell.depth()).toBe(1024);
    expect(cell.hash()).toHaveLength(32);
    // `storeRef` does not look at depth, so the error comes when the cell of depth 1025 is
    // finished.
    expect(() => beginCell().storeRef(cell).endCell()).toThrow('too deep');
  });
});

/*
 * Decides what an exotic cell is from its first data byte, and checks that its length, references
 * and stored hashes fit that kind. `checkExotic` reads the kind again through `exoticKind`, so a
 * `kind` field that disagrees with the data is refused. The level mask it gives comes from the
 * data of a pruned branch, or from the references of a Merkle cell.
 */
import { equalBytes } from '../bytes';
import type { Cell } from './Cell';

export type ExoticKind = 'pruned' | 'library' | 'merkleProof' | 'merkleUpdate';

/** By the first byte of an exotic cell's data. */
const KINDS: readonly (ExoticKind | undefined)[] = [undefined, 'pruned', 'library', 'merkleProof', 'merkleUpdate'];

export function exoticKind(bytes: Uint8Array, start: number, bitLength: number): ExoticKind {
  const kind = bitLength >= 8 ? KINDS[bytes[start]!] : undefined;
  if (kind === undefined) throw new Error('Unknown kind of exotic cell');
  return kind;
}

/**
 * Checks an exotic cell's data against its kind and its references.
 *
 * @param below - the level masks of the references, joined
 * @returns the cell's own level mask
 */
export function checkExotic({ kind, bytes, start, bitLength, refs }: Cell, below: number): number {
  if (exoticKind(bytes, start, bitLength) !== kind) throw new Error(`Data of another kind in a cell of kind ${kind}`);
  switch (kind) {
    case 'pruned': {
      const mask = bitLength >= 16 ? bytes[start + 1]! : 0;
      // One hash of 256 bits and one depth of 16 for each bit set: mask 5 has two, so 16 + 272 * 2
      // = 560 bits.
      const size = 16 + 272 * countBits(mask);
      if (mask < 1 || mask > 7 || bitLength !== size || refs.length !== 0) throw new Error('Invalid pruned branch');
      return mask;
    }
    case 'library':
      if (bitLength !== 8 + 256 || refs.length !== 0) throw new Error('Invalid library reference');
      return 0;
    default: {
      const count = kind === 'merkleProof' ? 1 : 2;
      if (bitLength !== 8 + 272 * count || refs.length !== count) throw new Error('Invalid Merkle cell');
      refs.forEach((ref, i) => {
        const hash = start + 1 + 32 * i;
        // All hashes come before the depths: with two references, hashes begin at `start` + 1 and
        // + 33, depths at + 65 and + 67.
        const depth = start + 1 + 32 * count + 2 * i;
        if (
          !equalBytes(bytes.subarray(hash, hash + 32), ref.hash(0)) ||
          bytes[depth]! * 256 + bytes[depth + 1]! !== ref.depth(0)
        ) {
          throw new Error('A Merkle cell does not fit what it refers to');
        }
      });
      // A Merkle cell takes one level off: 6 below becomes 3.
      return below >> 1;
    }
  }
}

export function countBits(mask: number): number {
  return (mask & 1) + ((mask >> 1) & 1) + ((mask >> 2) & 1);
}

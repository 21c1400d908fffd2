/*
 * Builds a fixed set of made-up validators and writes it as a validator set cell for a given
 * period. Keys, stakes and weights follow from the index alone, so each call differs only in its
 * two times.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { utf8 } from '@/ton/bytes';
import { beginCell } from '@/ton/cell/Builder';
import type { Cell } from '@/ton/cell/Cell';
import { type Codec, uint } from '@/ton/tlb/codecs';
import { Dictionary } from '@/ton/tlb/dictionary';

export interface Validator {
  publicKey: Uint8Array;
  adnl: Uint8Array;
  /** Account id on the masterchain. */
  account: Uint8Array;
  /** Nanotons. */
  stake: bigint;
  /**
   * Share of WEIGHT in proportion to the stake, rounded down.
   */
  weight: bigint;
}

const COUNT = 100;
const WEIGHT = 1n << 60n;

const digest = (of: string, index: number) => sha256(utf8.encode(`validator ${index} ${of}`));
/**
 * Stakes fall by 5,000 coins a place, from 1,000,000 at index 0 to 505,000 at index 99, which
 * makes 75,250,000 in all.
 */
const stakes = Array.from({ length: COUNT }, (_, index) => BigInt(1_000_000 - index * 5000) * 10n ** 9n);
export const totalStake = stakes.reduce((sum, stake) => sum + stake, 0n);

/** The same in every round. */
export const validators: readonly Validator[] = stakes.map((stake, index) => ({
  publicKey: digest('key', index),
  adnl: digest('adnl', index),
  account: digest('account', index),
  stake,
  weight: (WEIGHT * stake) / totalStake,
}));

/** A codec for values that are only written. */
export const written = <T>(store: Codec<T>['store']): Codec<T> => ({
  store,
  // Reading fails loudly, so such a codec fits only dictionaries that are built and stored here.
  load() {
    throw new Error('Only written');
  },
});

const entry = written<Validator>(({ publicKey, weight, adnl }, builder) =>
  builder.storeUint(0x73, 8).storeUint(0x8e81278a, 32).storeBytes(publicKey).storeUint(weight, 64).storeBytes(adnl),
);

/**
 * The total weight is summed from the entries and not taken from WEIGHT, because rounding down can
 * leave the sum a little below it.
 */
export function validatorSetCell({ since, until }: { since: number; until: number }): Cell {
  const list = new Dictionary(uint(16), entry);
  for (const [index, validator] of validators.entries()) list.set(index, validator);
  return beginCell()
    .storeUint(0x12, 8)
    .storeUint(since, 32)
    .storeUint(until, 32)
    .storeUint(COUNT, 16)
    .storeUint(COUNT, 16)
    .storeUint(
      validators.reduce((sum, { weight }) => sum + weight, 0n),
      64,
    )
    .storeWritable((builder) => list.store(builder))
    .endCell();
}

import { sha256 } from '@noble/hashes/sha2.js';
import { Address } from '@/ton/address';
import { utf8 } from '@/ton/bytes';
import { toNano } from '@/ton/coins';
import type { NetworkName } from '../world';

/** Nanotons, but for `poolFee`: hundredths of a percent. */
export interface Terms {
  minStake: bigint;
  depositFee: bigint;
  withdrawFee: bigint;
  receiptPrice: bigint;
  poolFee: number;
}

export interface Pool {
  id: string;
  name: string;
  address: Address;
  terms: Terms;
}

/** Nanotons. What waits to be withdrawn is still part of `balance`. */
export interface Position {
  balance: bigint;
  pendingDeposit: bigint;
  pendingWithdraw: bigint;
  withdraw: bigint;
}

export interface Entry {
  amount: bigint;
  /** Unix seconds. */
  time: number;
}

export interface Member {
  position: Position;
  /** Oldest first. */
  deposits: Entry[];
  withdraws: Entry[];
  rewards: Entry[];
}

/** Members are kept by their raw address, in all books. */
export interface NominatorPool extends Pool {
  /** Null where everybody may stake. */
  permitted: Set<string> | null;
  members: Map<string, Member>;
  isLocked: boolean;
  /** Unix seconds at which the last cycle began. */
  cycleStart: number;
}

export interface LiquidPool extends Pool {
  roundId: number;
  /** Unix seconds. */
  roundStart: number;
  /** Shares that were minted and not burnt. */
  supply: bigint;
  /** Nanotons that are owed, by member and by the round in which they were asked for. */
  requests: Map<string, Map<number, bigint>>;
}

interface TimeLock {
  /** USDe, in its smallest unit. */
  balance: bigint;
  /** Unix seconds. */
  limit: number;
}

/** All that one network's pools know. Get-methods, service and indexer answer from it. */
export interface Books {
  nominators: NominatorPool[];
  liquid: LiquidPool;
  locks: Map<string, TimeLock>;
}

const nominatorPools = [
  { id: 'nominators1', name: 'Nominators 1', poolFee: 1000 },
  { id: 'nominators2', name: 'Nominators 2', poolFee: 1250 },
  { id: 'team1', name: 'Team 1', poolFee: 0, isRestricted: true },
  { id: 'team2', name: 'Team 2', poolFee: 0, isRestricted: true },
  { id: 'club1', name: 'Club 1', poolFee: 1000, isRestricted: true },
  { id: 'club2', name: 'Club 2', poolFee: 1000, isRestricted: true },
  { id: 'zadaduriz1', name: 'Zadaduriz 1', poolFee: 1000 },
  { id: 'zadaduriz2', name: 'Zadaduriz 2', poolFee: 1000 },
];

export const poolAddress = (network: NetworkName, id: string): Address =>
  new Address(0, sha256(utf8.encode(`pool ${network} ${id}`)));

/** The terms differ on purpose from those that the app falls back on. */
const terms = (minStake: string, depositFee: string, withdrawFee: string, receiptPrice: string) => ({
  minStake: toNano(minStake),
  depositFee: toNano(depositFee),
  withdrawFee: toNano(withdrawFee),
  receiptPrice: toNano(receiptPrice),
});

export const newBooks = (network: NetworkName, now: number): Books => ({
  nominators: nominatorPools.slice(0, network === 'testnet' ? 2 : undefined).map((pool) => ({
    id: pool.id,
    name: pool.name,
    address: poolAddress(network, pool.id),
    terms: { ...terms('20', '0.2', '0.3', '0.05'), poolFee: pool.poolFee },
    permitted: pool.isRestricted ? new Set() : null,
    members: new Map(),
    isLocked: true,
    cycleStart: now,
  })),
  liquid: {
    id: 'liquid',
    name: 'Veskar Liquid',
    address: poolAddress(network, 'liquid'),
    terms: { ...terms('2', '0.15', '0.2', '0.1'), poolFee: 1000 },
    roundId: 100,
    roundStart: now,
    supply: 0n,
    requests: new Map(),
  },
  locks: new Map(),
});

export const total = (amounts: Iterable<bigint>): bigint => [...amounts].reduce((sum, one) => sum + one, 0n);

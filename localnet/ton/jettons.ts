import type { Address } from '@/ton/address';
import type { Chain } from './chain';

/** A jetton wallet whose master confirms it. */
export interface JettonHolding {
  wallet: Address;
  master: Address;
  owner: Address;
  balance: bigint;
}

/** Jetton wallets of an owner at a block, those with a balance of 0 included. */
export function jettonsOf(_chain: Chain, _owner: Address, _seqno?: number): JettonHolding[] {
  throw new Error('Not written yet');
}

/** What the master's content names; every field is a claim of whoever made the jetton. */
export interface JettonContent {
  name?: string;
  symbol?: string;
  decimals?: string;
  description?: string;
  image?: string;
}

/** Null when no jetton master stands at the address. */
export function jettonMaster(
  _chain: Chain,
  _master: Address,
): { content: JettonContent; supply: bigint; admin: Address | null; mintable: boolean } | null {
  throw new Error('Not written yet');
}

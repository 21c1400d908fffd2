import type { Address } from '@/ton/address';

/** Whose accounts and cards they are. */
export interface Holder {
  owner: Address;
  /** It is the hardware wallet's account in use. */
  isLedger?: boolean;
}

import type { Picture } from '@/platform/picture';

export interface KnownWallet {
  name: string;
  colors?: { primary: string; secondary: string };
  ic?: Picture;
  /** The party credits a payment by its comment: one without is lost. */
  requireMemo?: boolean;
}

/** By friendly address: bounceable, with the test flag on testnet. */
export type KnownWallets = ReadonlyMap<string, KnownWallet>;

const none: KnownWallets = new Map();

export function useKnownWallets(_testOnly: boolean): KnownWallets {
  return none;
}

import type { WalletAccount } from '@/core/appState/appState';
import type { Network } from '@/core/network';

/** Why a wallet isn't deleted, as an alert says it. */
export interface Obstacle {
  title: string;
  message?: string;
  /** Anybody can give such a thing to a wallet, and it may refuse to leave. The user may leave it behind. */
  mayStay?: boolean;
}

/** Looks for something that the sweep would leave behind. Asks its server, never the cache; raises when it can't tell. */
export type DeletionCheck = (account: WalletAccount, network: Network) => Promise<Obstacle | null>;

import type { ComponentType } from 'react';
import { AppMode } from '@/core/preferences/appMode';
import type { Address } from '@/ton/address';
import { PendingTransactions } from '../../history/pending/components/PendingTransactions';
import { PendingSolanaTransactions } from '../../solana/components/PendingSolanaTransactions';
import { JettonsHiddenComponent } from './JettonsHiddenComponent';
import { JettonsProductComponent } from './JettonsProductComponent';
import { SavingsProduct } from './SavingsProduct';

/** What a block may know of the selected account. */
export interface BlockProps {
  address: Address;
  /** The same, for lists of what somebody owns. */
  owner: Address;
  pubKey: Uint8Array;
  solanaAddress: string;
}

interface Block {
  id: string;
  /** Absent where it stands in both. */
  mode?: AppMode;
  /** Draws nothing while it has nothing to show. */
  component: ComponentType<BlockProps>;
}

/** Everything below home's buttons, from top to bottom. */
export const blocks: readonly Block[] = [
  { id: 'pending', component: PendingTransactions },
  { id: 'pending-solana', component: PendingSolanaTransactions },
  { id: 'savings', mode: AppMode.Wallet, component: SavingsProduct },
  { id: 'jettons', mode: AppMode.Wallet, component: JettonsProductComponent },
  { id: 'jettons-hidden', mode: AppMode.Wallet, component: JettonsHiddenComponent },
];

/*
 * Maps five names of the first tab's stack to functions that return their components. The stack's
 * four staking names have no entry here, so a lookup in this table has to allow for a missing one.
 */
import type { WalletRoutes } from '@/navigation/routes';
import { JettonWalletFragment } from '@/screens/home/JettonWalletFragment';
import { TonWalletFragment } from '@/screens/home/TonWalletFragment';
import { WalletFragment } from '@/screens/home/WalletFragment';
import { SolanaTokenWalletFragment } from '@/screens/solana/wallet/SolanaTokenWalletFragment';
import { SolanaWalletFragment } from '@/screens/solana/wallet/SolanaWalletFragment';
import type { ScreenTable } from '../screenTable';

export const walletScreens: ScreenTable<keyof WalletRoutes> = {
  Wallet: () => WalletFragment,
  JettonWallet: () => JettonWalletFragment,
  SolanaWallet: () => SolanaWalletFragment,
  SolanaTokenWallet: () => SolanaTokenWalletFragment,
  TonWallet: () => TonWalletFragment,
};

import type { WalletRoutes } from '@/navigation/routes';
import { WalletFragment } from '@/screens/home/WalletFragment';
import type { ScreenTable } from '../screenTable';

export const walletScreens: ScreenTable<keyof WalletRoutes> = {
  Wallet: () => WalletFragment,
};

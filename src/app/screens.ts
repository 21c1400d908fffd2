import type { RootRoutes } from '@/navigation/routes';
import { AppAuthFragment } from '@/security/AppAuthFragment';
import { HomeFragment } from './home/HomeFragment';
import type { ScreenTable } from './screenTable';

export const rootScreens: ScreenTable<keyof RootRoutes> = {
  Home: () => HomeFragment,
  AppStartAuth: () => AppAuthFragment,
  AppAuth: () => AppAuthFragment,
};

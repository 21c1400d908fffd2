import type { RootRoutes } from '@/navigation/routes';
import { HomeFragment } from './home/HomeFragment';
import type { ScreenTable } from './screenTable';

export const rootScreens: ScreenTable<keyof RootRoutes> = {
  Home: () => HomeFragment,
};

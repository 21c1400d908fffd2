import type { ScreenTable } from '../screenTable';
import type { TabScreen } from '../unbuilt';

export const tabScreens: ScreenTable<TabScreen> = {};

/*
 * Keeps the user's choice of theme and resolves it to light or dark. The direct read and the atom
 * use the same storage key and the same check, so they agree on what a stored text means. Writing
 * the atom stores the choice first and then colours the navigation bar.
 */
import { atom, useAtom } from 'jotai';
import { persistedAtom } from '@/core/stores/persistedAtom';
import { storagePersistence } from '@/core/stores/storage';
import { getColorScheme } from '@/platform/colorScheme';
import { changeNavBarColor } from './changeNavBarColor';
import { baseTheme, darkTheme } from './palettes';

export const ThemeStyle = { Light: 'light', Dark: 'dark', System: 'system' } as const;
export type ThemeStyle = (typeof ThemeStyle)[keyof typeof ThemeStyle];

const storeKey = 'themeStyle';

const toThemeStyle = (stored: string | null | undefined): ThemeStyle =>
  stored === 'light' || stored === 'dark' ? stored : 'system';

/** Reads the stored choice at once: the splash screen needs it before anything is mounted. */
export const getThemeStyleState = (): ThemeStyle => toThemeStyle(storagePersistence.getString(storeKey));

/**
 * The scheme counts only for 'system': 'light' stays light under a dark scheme.
 */
export const resolveThemeStyle = (style: ThemeStyle, scheme: 'light' | 'dark'): 'light' | 'dark' =>
  style === 'system' ? scheme : style;

export const navBarColor = (style: 'light' | 'dark') => (style === 'dark' ? darkTheme : baseTheme).surfaceOnBg;

const storedThemeStyle = persistedAtom(storagePersistence, storeKey, 'text');

/** The chosen style. Setting it stores it and recolours the system navigation bar. */
export const themeStyleState = atom(
  (get) => toThemeStyle(get(storedThemeStyle)),
  (_get, set, style: ThemeStyle) => {
    set(storedThemeStyle, style);
    // Asks for the scheme at this moment, without the delay that ThemeProvider keeps for changes
    // of the system.
    changeNavBarColor(navBarColor(resolveThemeStyle(style, getColorScheme())));
  },
);
themeStyleState.debugLabel = 'theme/style';

export const useThemeStyle = () => useAtom(themeStyleState);

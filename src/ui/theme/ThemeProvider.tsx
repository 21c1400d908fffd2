import { DefaultTheme } from '@react-navigation/native';
import { createContext, type ReactNode, useContext, useEffect, useEffectEvent, useState } from 'react';
import { AppState } from 'react-native';
import { after } from '@/core/calls/after';
import { checkThemeChange, forceThemeUpdate, useColorScheme } from '@/platform/colorScheme';
import { isAndroid, isWeb } from '@/platform/os';
import { setRootBackground } from '@/platform/rootBackground';
import { changeNavBarColor } from './changeNavBarColor';
import { baseTheme, darkTheme, type Theme } from './palettes';
import { navBarColor, resolveThemeStyle, useThemeStyle } from './themeStyle';

export const ThemeContext = createContext<Theme>(baseTheme);

export const useTheme = () => useContext(ThemeContext);

/** Phones report a passing scheme while they take the app's picture for the task switcher. */
const schemeSettlesAfter = 300;

export function ThemeProvider({ children }: { children: ReactNode }) {
  const [style] = useThemeStyle();
  const systemScheme = useColorScheme();
  const [scheme, setScheme] = useState(systemScheme);

  useEffect(() => {
    forceThemeUpdate();
    if (!isAndroid) return;
    const subscription = AppState.addEventListener('change', (state) => {
      if (state === 'active') checkThemeChange();
    });
    return () => subscription.remove();
  }, []);

  const settle = useEffectEvent((settled: typeof scheme) => {
    changeNavBarColor(navBarColor(resolveThemeStyle(style, settled)));
    setScheme(settled);
  });
  useEffect(() => after(schemeSettlesAfter, () => settle(systemScheme)), [systemScheme]);

  const theme = resolveThemeStyle(style, scheme) === 'dark' ? darkTheme : baseTheme;
  return <ThemeContext value={theme}>{children}</ThemeContext>;
}

// In the browser the navigator's own texts would come in another font than the app's.
const { regular, medium, bold, heavy } = DefaultTheme.fonts;
const fontFamily = 'System';
const fonts = isWeb
  ? {
      regular: { ...regular, fontFamily },
      medium: { ...medium, fontFamily },
      bold: { ...bold, fontFamily },
      heavy: { ...heavy, fontFamily },
    }
  : DefaultTheme.fonts;

/** The navigator's own surfaces in the current palette. Called once, by the navigator: it also colours the root view. */
export function useNavigationTheme() {
  const theme = useTheme();
  const background = theme.backgroundPrimary;

  useEffect(() => {
    setRootBackground(isAndroid ? background : null);
  }, [background]);

  return {
    ...DefaultTheme,
    dark: theme.style === 'dark',
    colors: {
      ...DefaultTheme.colors,
      primary: theme.accent,
      background,
      border: theme.border,
      card: background,
    },
    fonts,
  };
}

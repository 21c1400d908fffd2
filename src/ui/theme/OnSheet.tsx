import type { ReactNode } from 'react';
import { raisedTheme } from './raisedTheme';
import { ThemeContext, useTheme } from './ThemeProvider';

/** Draws the rows of assets inside in the colours of a sheet. */
export const OnSheet = ({ children }: { children: ReactNode }) => (
  <ThemeContext value={raisedTheme(useTheme())}>{children}</ThemeContext>
);

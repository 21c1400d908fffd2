import type { Theme } from './palettes';

/** For the rows of assets on a sheet. */
export const raisedTheme = (theme: Theme): Theme => ({ ...theme, surfaceOnBg: theme.surfaceOnElevation });

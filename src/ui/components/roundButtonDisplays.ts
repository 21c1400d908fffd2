/*
 * Gives each kind of round button its background, border and text colour from the theme. The keys
 * are also the source of `RoundButtonDisplay`, so an entry added or renamed here changes what that
 * type accepts.
 */
import type { Theme } from '../theme/palettes';

/**
 * Only `outline` has a border that differs from its background; the others repeat the colour, so
 * no edge is seen.
 */
export const roundButtonDisplays = (theme: Theme) => ({
  default: scheme(theme.accent, theme.accent, theme.textUnchangeable),
  disabled: scheme(theme.accentDisabled, theme.accentDisabled, theme.textUnchangeable),
  secondary: scheme(theme.surfaceOnElevation, theme.surfaceOnElevation, theme.textThird),
  secondary_contrast: scheme(theme.surfaceOnElevation, theme.surfaceOnElevation, theme.textPrimary),
  pro: scheme(theme.textPrimary, theme.textPrimary, theme.surfaceOnBg),
  telegram: scheme(theme.telegram, theme.telegram, theme.surfaceOnBg),
  outline: scheme(theme.backgroundPrimary, theme.accent, theme.accent),
  inverted: scheme(theme.surfaceOnBg, theme.surfaceOnBg, theme.accent),
  text: scheme(theme.transparent, theme.transparent, theme.accent),
  danger_zone_text: scheme(theme.transparent, theme.transparent, theme.accentRed),
  danger_zone: scheme(theme.surfaceOnBg, theme.surfaceOnBg, theme.accentRed),
  text_secondary: scheme(theme.transparent, theme.transparent, theme.textSecondary),
  warning: scheme(theme.warning, theme.warning, theme.textUnchangeable),
  success: scheme(theme.accentGreen, theme.accentGreen, theme.textUnchangeable),
});

export type RoundButtonDisplay = keyof ReturnType<typeof roundButtonDisplays>;

/**
 * Defined below its use, which works because it is read when `roundButtonDisplays` is called, not
 * while the module loads.
 */
const scheme = (backgroundColor: string, borderColor: string, textColor: string) => ({
  backgroundColor,
  borderColor,
  textColor,
});

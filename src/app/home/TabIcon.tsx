/*
 * Draws a tab's icon in the accent colour while focused, and with a red dot when something waits.
 */
import { DottedIcon } from '@/ui/icons/DottedIcon';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/paths';
import { useTheme } from '@/ui/theme/ThemeProvider';

interface TabIconProps {
  name: IconName;
  focused: boolean;
  /** Something waits behind this tab. */
  hasBadge: boolean;
}

export function TabIcon({ name, focused, hasBadge }: TabIconProps) {
  const theme = useTheme();
  const color = focused ? theme.accent : theme.iconPrimary;
  if (!hasBadge) return <Icon name={name} color={color} />;
  // The dot's border takes the colour of the surface behind, which sets it off from the icon.
  return <DottedIcon name={name} color={color} dotColor={theme.accentRed} borderColor={theme.surfaceOnBg} />;
}

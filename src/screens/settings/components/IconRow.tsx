import type { ComponentProps } from 'react';
import { ItemButton } from '@/ui/components/ItemButton';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/paths';
import { useTheme } from '@/ui/theme/ThemeProvider';

/** A row that leads somewhere, with its icon in the colour that goes with its title. */
export function IconRow({ icon, ...row }: { icon: IconName } & ComponentProps<typeof ItemButton>) {
  const theme = useTheme();
  const color = row.dangerZone ? theme.accentRed : theme.iconNav;
  return <ItemButton {...row} leftIconComponent={<Icon name={icon} color={color} />} />;
}

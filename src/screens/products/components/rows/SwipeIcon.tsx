import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/paths';
import { useTheme } from '@/ui/theme/ThemeProvider';

/** The picture of what a swiped row offers. */
export function SwipeIcon({ name }: { name: IconName }) {
  return <Icon name={name} size={36} color={useTheme().iconUnchangeable} />;
}

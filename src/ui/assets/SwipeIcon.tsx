import { Icon } from '../icons/Icon';
import type { IconName } from '../icons/paths';
import { useTheme } from '../theme/ThemeProvider';

/** The picture of what a swiped row offers. */
export function SwipeIcon({ name }: { name: IconName }) {
  return <Icon name={name} size={36} color={useTheme().iconUnchangeable} />;
}

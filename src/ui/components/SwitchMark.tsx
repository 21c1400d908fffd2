import { Switch } from 'react-native';
import { isIos } from '@/platform/os';
import { useTheme } from '../theme/ThemeProvider';

export interface SwitchMarkProps {
  value: boolean;
  disabled?: boolean;
}

/** Shows a state. The row around it is what gets pressed and what screen readers name. */
export function SwitchMark({ value, disabled }: SwitchMarkProps) {
  const theme = useTheme();
  return (
    <Switch
      value={value}
      disabled={disabled}
      trackColor={{ false: theme.divider, true: theme.accentDisabled }}
      thumbColor={value && !isIos ? theme.accentDisabled : undefined}
      style={{ pointerEvents: 'none' }}
      aria-hidden
    />
  );
}

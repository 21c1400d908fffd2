import { PressableChip } from '@/ui/components/PressableChip';
import { useTheme } from '@/ui/theme/ThemeProvider';

interface ChipProps {
  text: string;
  selected: boolean;
  onPress: () => void;
}

/** One of several to choose from, in the colours that the app gives them. */
export function Chip(props: ChipProps) {
  const theme = useTheme();
  return (
    <PressableChip
      {...props}
      style={{ backgroundColor: props.selected ? theme.accent : theme.border }}
      textStyle={{ color: props.selected ? theme.white : theme.textPrimary }}
    />
  );
}

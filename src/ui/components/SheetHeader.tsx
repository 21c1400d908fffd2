import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isIos } from '@/platform/os';
import { ScreenHeader, type ScreenHeaderProps } from './ScreenHeader';
import { useStatusBarOnFocus } from './useStatusBarOnFocus';

interface SheetHeaderProps extends ScreenHeaderProps {
  /** The screen is dark in both themes. */
  isOverDark?: boolean;
}

/** The header of a modal screen. On iOS that is a sheet below a dark status bar; on Android it fills the display. */
export function SheetHeader({ style, isOverDark, ...row }: SheetHeaderProps) {
  const { top } = useSafeAreaInsets();
  useStatusBarOnFocus(isIos || isOverDark ? 'light' : undefined);
  return (
    <ScreenHeader
      {...row}
      closeButtonStyle={{ marginRight: 0 }}
      style={[{ paddingHorizontal: 16, paddingTop: isIos ? 0 : top }, style]}
    />
  );
}

import { useFocusEffect } from '@react-navigation/native';
import { setStatusBarStyle } from 'expo-status-bar';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isIos } from '@/platform/os';
import { useTheme } from '../theme/ThemeProvider';
import { ScreenHeader, type ScreenHeaderProps } from './ScreenHeader';

interface SheetHeaderProps extends ScreenHeaderProps {
  /** The screen is dark in both themes. */
  isOverDark?: boolean;
}

/** The header of a modal screen. On iOS that is a sheet below a dark status bar; on Android it fills the display. */
export function SheetHeader({ style, isOverDark, ...row }: SheetHeaderProps) {
  const theme = useTheme();
  const { top } = useSafeAreaInsets();
  useFocusEffect(() => setStatusBarStyle(isIos || isOverDark || theme.style === 'dark' ? 'light' : 'dark'));
  return (
    <ScreenHeader
      {...row}
      closeButtonStyle={{ marginRight: 0 }}
      style={[{ paddingHorizontal: 16, paddingTop: isIos ? 0 : top }, style]}
    />
  );
}

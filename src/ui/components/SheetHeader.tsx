import { useFocusEffect } from '@react-navigation/native';
import { setStatusBarStyle } from 'expo-status-bar';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isIos } from '@/platform/os';
import { useTheme } from '../theme/ThemeProvider';
import type { HeaderRowProps } from './HeaderRow';
import { ScreenHeader } from './ScreenHeader';

/** The header of a modal screen. On iOS that is a sheet below a dark status bar; on Android it fills the display. */
export function SheetHeader({ style, ...row }: HeaderRowProps) {
  const theme = useTheme();
  const { top } = useSafeAreaInsets();
  useFocusEffect(() => setStatusBarStyle(isIos || theme.style === 'dark' ? 'light' : 'dark'));
  return (
    <ScreenHeader
      {...row}
      closeButtonStyle={{ marginRight: 0 }}
      style={[{ paddingHorizontal: 16, paddingTop: isIos ? 0 : top }, style]}
    />
  );
}

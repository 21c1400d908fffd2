import type { NativeStackNavigationOptions } from '@react-navigation/native-stack';
import { t } from '@/i18n/t';
import { useTheme } from '@/ui/theme/ThemeProvider';

/** What every stack starts from. */
export const useStackOptions = (): NativeStackNavigationOptions => ({
  headerBackTitle: t('common.back'),
  title: '',
  headerShadowVisible: false,
  headerTransparent: false,
  headerStyle: { backgroundColor: useTheme().backgroundPrimary },
});

/*
 * Draws the back button of a header, which calls `onPress` or else goes back one screen. Unlike
 * `AndroidToolbar`, it doesn't ask whether there is a screen to go back to, so the caller decides
 * when to show it.
 */
import { memo } from 'react';
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { t } from '@/i18n/t';
import { Icon } from '../icons/Icon';
import { useTheme } from '../theme/ThemeProvider';
import { HeaderButton } from './HeaderButton';
import { useGoBack } from './useGoBack';

interface BackButtonProps {
  /** Goes back one screen when absent. */
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
  /**
   * The theme's secondary text colour is used when absent.
   */
  iconTintColor?: string;
}

export const BackButton = memo(function BackButton({ onPress, style, iconTintColor }: BackButtonProps) {
  const theme = useTheme();
  const goBack = useGoBack();
  return (
    <HeaderButton label={t('common.back')} onPress={onPress ?? goBack} style={style}>
      <Icon name="back" color={iconTintColor ?? theme.textSecondary} style={styles.icon} />
    </HeaderButton>
  );
});

const styles = StyleSheet.create({
  icon: { marginLeft: -2 },
});

/*
 * Draws a round header button with a cross. A press goes to the handler given, or else to the one
 * from `useGoBack`.
 */
import { memo } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { t } from '@/i18n/t';
import { Icon } from '../icons/Icon';
import { useTheme } from '../theme/ThemeProvider';
import { HeaderButton } from './HeaderButton';
import { useGoBack } from './useGoBack';

interface CloseButtonProps {
  /** Goes back one screen when absent. */
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
}

export const CloseButton = memo(function CloseButton({ onPress, style }: CloseButtonProps) {
  const theme = useTheme();
  // A hook has to run on every render, so this is asked for even when `onPress` takes its place.
  const goBack = useGoBack();
  return (
    <HeaderButton label={t('common.close')} onPress={onPress ?? goBack} style={style}>
      <Icon name="close" color={theme.iconNav} />
    </HeaderButton>
  );
});

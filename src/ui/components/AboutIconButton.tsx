/*
 * Shows an info icon that opens an alert with the given title and description. The title also goes
 * into the label for screen readers, so several such buttons on one screen can be told apart.
 */
import { memo } from 'react';
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { t } from '@/i18n/t';
import { Icon } from '../icons/Icon';
import { useScreenActions } from '../screenActions';
import { useTheme } from '../theme/ThemeProvider';
import { Press } from './Press';

interface AboutIconButtonProps {
  title: string;
  description: string;
  /**
   * Changes the icon alone; the area that takes the press comes from the container or from
   * `style`.
   */
  size?: number;
  style?: StyleProp<ViewStyle>;
}

/** Explains a term in an alert screen. Fills its container unless `style` puts it into the flow. */
export const AboutIconButton = memo(function AboutIconButton(props: AboutIconButtonProps) {
  const { title, description, size = 16, style } = props;
  const theme = useTheme();
  const { openAlert } = useScreenActions();
  // Where no alert can be opened there is no button at all. The test has to stay below the hooks,
  // which must run in each render.
  if (!openAlert) return null;

  return (
    <Press
      role="button"
      label={t('common.moreAbout', { name: title })}
      onPress={() => openAlert({ title, message: description })}
      pressedStyle={styles.pressed}
      style={[styles.overlay, style]}
    >
      <Icon name="info" size={size} color={theme.iconPrimary} />
    </Press>
  );
});

const styles = StyleSheet.create({
  overlay: { position: 'absolute', top: 2, left: 6, right: 0, bottom: 0 },
  pressed: { opacity: 0.8 },
});

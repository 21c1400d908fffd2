/*
 * Draws one key of the pad and reports its value when pressed. What stands on it is chosen in
 * order: the children if there are some, the backspace icon, or else the key's value as text. The
 * styles also give the keyboard its blank place, so a gap and a key keep the same size.
 */
import { memo, type ReactNode } from 'react';
import { StyleSheet, Text } from 'react-native';
import { t } from '@/i18n/t';
import { Press } from '@/ui/components/Press';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { PasscodeKey } from '../passcodeEntry';

interface PasscodeKeyButtonProps {
  passcodeKey: PasscodeKey;
  onPress: (key: PasscodeKey) => void;
  isLoading: boolean;
  /** Drawn in place of the key's own sign. */
  children?: ReactNode;
}

/**
 * `memo` spares a redraw only while `onPress` and `children` stay the same objects between
 * renders.
 */
export const PasscodeKeyButton = memo(function PasscodeKeyButton(props: PasscodeKeyButtonProps) {
  const { passcodeKey, onPress, isLoading, children } = props;
  const theme = useTheme();
  const isBackspace = passcodeKey === PasscodeKey.Backspace;
  // The touch margins fill the gaps without overlapping: 30 from each side covers the 60 between
  // neighbours, and 6 from above and below covers the 12 between the keyboard's rows. The left
  // action key takes touches on its own area alone.
  return (
    <Press
      role="button"
      label={isBackspace ? t('common.delete') : undefined}
      onPress={() => onPress(passcodeKey)}
      disabled={isLoading}
      hitSlop={passcodeKey === PasscodeKey.LeftActionKey ? undefined : { top: 6, bottom: 6, left: 30, right: 30 }}
      style={[styles.key, isLoading && styles.resting]}
      pressedStyle={{ backgroundColor: theme.border }}
    >
      {children ??
        (isBackspace ? (
          <Icon name="backspace" size={28} color={theme.textPrimary} />
        ) : (
          <Text style={[styles.digit, { color: theme.textPrimary }]}>{passcodeKey}</Text>
        ))}
    </Press>
  );
});

const styles = StyleSheet.create({
  key: {
    width: 60,
    height: 60,
    marginHorizontal: 30,
    borderRadius: 30,
    alignItems: 'center',
    justifyContent: 'center',
  },
  resting: { opacity: 0.5 },
  digit: { fontSize: 32, lineHeight: 38, fontWeight: '500', fontVariant: ['tabular-nums'] },
});

/** A gap as large as a key. */
export const emptyKey = styles.key;

/*
 * Draws the sign for a way of proving ownership: the table gives its name and size, the theme its
 * colour, and the label is read out in place of the picture.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/t';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import type { OwnerCheck } from '../../keys/deviceEncryption';

const icons = {
  face: { name: 'face', size: 32 },
  fingerprint: { name: 'fingerprint', size: 32 },
  passcode: { name: 'passcode', size: 24 },
  biometric: { name: 'fingerprint', size: 36 },
} as const;

interface LeftKeyIconProps {
  /**
   * 'none' is shut out because `icons` has no entry for it, and reading name and size from nothing
   * would throw.
   */
  encryption: Exclude<OwnerCheck, 'none'>;
}

/** How the device knows its owner, on the pad's lower left key. */
export function LeftKeyIcon({ encryption }: LeftKeyIconProps) {
  const theme = useTheme();
  const { name, size } = icons[encryption];
  return (
    <View
      role="img"
      aria-label={t(encryption === 'passcode' ? 'secure.usePasscode' : 'secure.useBiometrics')}
      style={encryption === 'biometric' && styles.wide}
    >
      <Icon name={name} size={size} color={theme.textPrimary} />
    </View>
  );
}

/**
 * Given for 'biometric' alone; the others take the bare icon's size.
 */
const styles = StyleSheet.create({
  wide: { width: 100, height: 60, alignItems: 'center', justifyContent: 'center' },
});

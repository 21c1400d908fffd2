/*
 * Shows one line of advice for the state of the reading, and has screen readers announce its
 * changes. Animated dots follow the text while the user has to act on the device, unless the
 * system asks for reduced motion.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useReducedMotion } from 'react-native-reanimated';
import { t } from '@/i18n/t';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import type { AccountsReading } from '../data/readAccounts';

/**
 * `loading` and `active` share a text, so the line doesn't change when the accounts arrive.
 */
const hints = {
  loading: 'hardwareWallet.chooseAccountDescription',
  active: 'hardwareWallet.chooseAccountDescription',
  'closed-app': 'hardwareWallet.openTheAppDescription',
  'locked-device': 'hardwareWallet.unlockLedgerDescription',
} as const;

/** What the user has to do next. */
export function LedgerHint({ state }: Pick<AccountsReading, 'state'>) {
  const theme = useTheme();
  const isCalm = useReducedMotion();
  const waitsForUser = state === 'closed-app' || state === 'locked-device';
  return (
    <Text aria-live="polite" style={[Typography.regular17_24, styles.line, { color: theme.textSecondary }]}>
      {t(hints[state])}
      {waitsForUser && !isCalm ? <Dots /> : null}
    </Text>
  );
}

function Dots() {
  const [count, setCount] = useState(0);
  useEffect(() => {
    // The count runs 0, 1, 2, 3 and back to 0, a round in 1.2 seconds. The updater form spares the
    // effect a dependency on `count`, so one timer serves until unmounting.
    const timer = setInterval(() => setCount((was) => (was + 1) % 4), 300);
    return () => clearInterval(timer);
  }, []);
  return <Text aria-hidden>{'.'.repeat(count)}</Text>;
}

const styles = StyleSheet.create({
  line: { marginHorizontal: 16, marginBottom: 16 },
});

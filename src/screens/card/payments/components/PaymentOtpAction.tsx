/*
 * One of the two buttons that answer a held payment. It keeps no state: the parent gives both
 * buttons the same `sending`, from which each works out whether to spin, to lock or to wait for a
 * tap.
 */
import { StyleSheet, Text } from 'react-native';
import { t } from '@/i18n/t';
import { Press } from '@/ui/components/Press';
import { Spinner } from '@/ui/components/Spinner';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

interface PaymentOtpActionProps {
  accept: boolean;
  /** The choice of the answer that is under way, if one is. */
  sending: boolean | undefined;
  onAnswer(accept: boolean): void;
}

export function PaymentOtpAction({ accept, sending, onAnswer }: PaymentOtpActionProps) {
  const theme = useTheme();
  const color = accept ? theme.black : theme.white;
  // While nothing is sent, `sending` is undefined and equals neither choice, so both buttons stay
  // open. Once it is true, the accept button spins and the decline button is disabled, as
  // `!accept` is true there.
  const isBusy = sending === accept;
  return (
    <Press
      role="button"
      busy={isBusy}
      disabled={sending === !accept}
      onPress={() => onAnswer(accept)}
      style={[styles.pill, { outlineColor: theme.white }, accept && { backgroundColor: theme.white }]}
    >
      {isBusy ? (
        <Spinner color={color} size="small" style={styles.spinner} />
      ) : (
        <Icon name={accept ? 'check' : 'close'} size={16} color={color} />
      )}
      <Text numberOfLines={1} style={[Typography.semiBold15_20, styles.title, { color }]}>
        {t(accept ? 'products.nuvela.otpBanner.accept' : 'products.nuvela.otpBanner.decline')}
      </Text>
    </Press>
  );
}

/**
 * The spinner is as large as the icon it replaces, so the title keeps its place.
 */
const styles = StyleSheet.create({
  pill: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    minHeight: 44,
    paddingHorizontal: 8,
    borderRadius: 22,
    backgroundColor: 'rgba(255, 255, 255, 0.16)',
  },
  spinner: { width: 16, height: 16 },
  title: { flexShrink: 1 },
});

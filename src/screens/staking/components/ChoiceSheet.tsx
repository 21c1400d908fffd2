/*
 * Draws a sheet with a heading, a message that ends in the exchange's name, and up to two buttons.
 * It holds no state and leads nowhere by itself: the caller's functions decide what a press does.
 */
import { StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/t';
import { RoundButton } from '@/ui/components/RoundButton';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { EXCHANGE_NAME } from '../data/pages';
import { StakingSheet } from './StakingSheet';

interface ChoiceSheetProps {
  title: string;
  /** The exchange's name follows it. */
  message: string;
  /** Absent where the exchange doesn't trade. */
  onSwap?: () => void;
  /**
   * Required, unlike `onSwap`, so the sheet has at least one button.
   */
  onWithdraw: () => void;
}

/** Asks how to get rid of shares: at once on the exchange, or through their pool. */
export function ChoiceSheet({ title, message, onSwap, onWithdraw }: ChoiceSheetProps) {
  const theme = useTheme();
  // Nothing separates the message from the exchange's name, so the message has to bring its own
  // trailing space. The name is nested in the same text to wrap along with it.
  return (
    <StakingSheet>
      <Text role="heading" style={[Typography.semiBold32_38, { color: theme.textPrimary }]}>
        {title}
      </Text>
      <Text style={[Typography.regular17_24, styles.message, { color: theme.textSecondary }]}>
        {message}
        <Text style={{ color: theme.accent }}>{EXCHANGE_NAME}</Text>
      </Text>
      <View style={styles.buttons}>
        {onSwap ? <RoundButton title={t('products.staking.actions.swap')} onPress={onSwap} /> : null}
        <RoundButton title={t('products.staking.actions.withdraw')} display="secondary" onPress={onWithdraw} />
      </View>
    </StakingSheet>
  );
}

/**
 * The automatic top margin pushes the buttons to the foot of the sheet when there is height to
 * spare.
 */
const styles = StyleSheet.create({
  message: { marginTop: 12, marginBottom: 36 },
  buttons: { gap: 16, marginTop: 'auto' },
});

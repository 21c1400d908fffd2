/*
 * Switches between the loader and the formatted balance. Only undefined counts as unknown, so a
 * balance of 0n is shown as a real amount.
 */
import { StyleSheet } from 'react-native';
import { t } from '@/i18n/t';
import { PriceComponent } from '@/ui/format/PriceComponent';
import type { Theme } from '@/ui/theme/palettes';
import { Typography } from '@/ui/theme/typography';
import { AnimatedPriceLoader } from './AnimatedPriceLoader';

interface CardAmountProps {
  /** In nanotons. Undefined while a part of it isn't known. */
  amount: bigint | undefined;
  theme: Theme;
}

/** The large amount of the card. */
export const CardAmount = ({ amount, theme }: CardAmountProps) =>
  amount === undefined ? (
    <AnimatedPriceLoader style={styles.loader} />
  ) : (
    <PriceComponent
      label={t('common.balance')}
      amount={amount}
      theme={theme}
      shrinks
      style={styles.amount}
      textStyle={[Typography.semiBold32_38, { color: theme.textUnchangeable }]}
      centsTextStyle={{ color: theme.textSecondary }}
    />
  );

/**
 * Shared by the amount, its loader and the slot WalletCard reserves for them, so that nothing
 * below moves when the balance arrives. Change it here, not in one of the styles.
 */
export const AMOUNT_HEIGHT = 38;

const styles = StyleSheet.create({
  amount: { alignSelf: 'center', height: AMOUNT_HEIGHT, paddingHorizontal: 0, backgroundColor: 'transparent' },
  loader: { height: AMOUNT_HEIGHT },
});

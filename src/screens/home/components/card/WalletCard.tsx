/*
 * Stacks the mode's background, the balance and the address into the card, below the space the
 * header covers. The stored app mode picks which balance component is mounted and is handed on to
 * the background and the address, so all three switch together.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAppMode } from '@/core/preferences/appMode';
import { type CardOwner, useCardsBalance, useWalletBalance } from '@/sync/balances/useWalletBalance';
import type { Theme } from '@/ui/theme/palettes';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { APP_MODE_TOGGLE_HEIGHT } from '../header/AppModeToggle';
import { CardAddress } from './CardAddress';
import { AMOUNT_HEIGHT, CardAmount } from './CardAmount';
import { CardBackground } from './CardBackground';

interface WalletCardProps extends CardOwner {
  height: number;
  /** Of the header that lies over the card's upper end. */
  walletHeaderHeight: number;
}

/** The large card of home: what the wallet is worth, or what its card accounts hold. */
export const WalletCard = memo(function WalletCard(props: WalletCardProps) {
  // What remains after the two measures is the CardOwner part, which the balance hooks take as it
  // is.
  const { height, walletHeaderHeight, ...owner } = props;
  const theme = useTheme();
  const [isWallet] = useAppMode(owner.address, { isLedger: owner.isLedger });
  const amount = isWallet ? <WalletAmount {...owner} theme={theme} /> : <CardsAmount {...owner} theme={theme} />;
  return (
    <View style={[styles.card, { height, paddingTop: walletHeaderHeight }]}>
      <CardBackground isWallet={isWallet} theme={theme} />
      <View style={styles.amount}>{amount}</View>
      <CardAddress address={owner.address} isLedger={owner.isLedger} isWallet={isWallet} theme={theme} />
    </View>
  );
});

interface AmountProps extends CardOwner {
  theme: Theme;
}

/**
 * Each balance hook has a component of its own because hooks can't be called conditionally; this
 * way only the balance of the current mode is read.
 */
const WalletAmount = ({ theme, ...owner }: AmountProps) => (
  <CardAmount amount={useWalletBalance(owner)} theme={theme} />
);

const CardsAmount = ({ theme, ...owner }: AmountProps) => <CardAmount amount={useCardsBalance(owner)} theme={theme} />;

/**
 * The margin is 28 + 36 = 64 below the header. The toggle rests 8 below it and ends at 44, which
 * leaves 20 free above the amount.
 */
const styles = StyleSheet.create({
  card: { borderBottomStartRadius: 20, borderBottomEndRadius: 20, overflow: 'hidden' },
  amount: { height: AMOUNT_HEIGHT, marginTop: 28 + APP_MODE_TOGGLE_HEIGHT, marginHorizontal: 16, alignItems: 'center' },
});

/*
 * Draws one account of the device as a card with its balance and shortened address. While the
 * device asks for a confirmation, the card concerned shows that request instead and the others are
 * dimmed and disabled.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useNetwork } from '@/core/network';
import { useOwnBounceable } from '@/core/preferences/addressFormats';
import { t } from '@/i18n/t';
import { Address } from '@/ton/address';
import { ellipsiseAddress } from '@/ui/addresses/ellipsiseAddress';
import { Press } from '@/ui/components/Press';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { ValueComponent } from '@/ui/format/ValueComponent';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { RowEnd } from './RowEnd';

/**
 * One row of the list. On a tap the whole entry goes back to the screen, which takes the path from
 * the number and stores the address with its key.
 */
export interface AccountEntry {
  /** Its number on the device. */
  i: number;
  /** What is stored of it: the address is in the form that the user prefers. */
  addr: { address: string; publicKey: Uint8Array };
  /** In nanotons. */
  balance: bigint;
}

interface AccountButtonProps {
  acc: AccountEntry;
  onSelect: (acc: AccountEntry) => void;
  /** The number of the account that the device is showing. */
  loadingAcc?: number;
}

export function AccountButton({ acc, onSelect, loadingAcc }: AccountButtonProps) {
  const theme = useTheme();
  const { isTestnet: testOnly } = useNetwork();
  // The address is written anew for the current network and the user's preferred form. The hook
  // inside the call is fine because it runs at each render.
  const shown = Address.parse(acc.addr.address).toString({ testOnly, bounceable: useOwnBounceable(true) });
  // Without a loading account this compares undefined with a number, so no card is busy.
  const isBusy = loadingAcc === acc.i;
  // Compared with undefined because 0 is a valid number: with loadingAcc 0, account 0 is busy and
  // account 1 dimmed.
  const isDimmed = loadingAcc !== undefined && !isBusy;
  // The busy card isn't disabled by this component but just marked as busy; the dimmed ones can't
  // be pressed.
  return (
    <Press
      role="button"
      busy={isBusy}
      disabled={isDimmed}
      onPress={() => onSelect(acc)}
      style={[styles.card, { backgroundColor: theme.surfaceOnElevation }, isDimmed && styles.dimmed]}
    >
      <View style={styles.texts}>
        <Text numberOfLines={1} style={[Typography.semiBold17_24, { color: theme.textPrimary }]}>
          {isBusy ? (
            t('hardwareWallet.actions.confirmOnLedger')
          ) : (
            <ValueComponent value={acc.balance} precision={3} suffix={` ${NATIVE_DISPLAY_SYMBOL}`} />
          )}
        </Text>
        <Text numberOfLines={1} style={[Typography.regular15_20, { color: theme.textSecondary }]}>
          {isBusy ? t('hardwareWallet.connection') : ellipsiseAddress(shown, { start: 6, end: 6 })}
        </Text>
      </View>
      <RowEnd isBusy={isBusy} ringSize={24} />
    </Press>
  );
}

/**
 * The texts take the width that the end of the row leaves, so a long line is cut and doesn't push
 * it out.
 */
const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 20, marginVertical: 8, borderRadius: 20 },
  dimmed: { opacity: 0.5 },
  texts: { flex: 1 },
});

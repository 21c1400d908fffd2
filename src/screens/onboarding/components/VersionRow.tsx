/*
 * Shows one wallet as a checkbox row with its shortened address, version and balance. The choice
 * belongs to the parent: a press only calls `onToggle`, and the tick changes when `isChosen` comes
 * back changed. The balance comes from the query cache under `coinsQuery`, which the list around
 * the row reads too.
 */
import { useQuery } from '@tanstack/react-query';
import { StyleSheet, Text, View } from 'react-native';
import { useNetwork } from '@/core/network';
import { ellipsiseAddress } from '@/ui/addresses/ellipsiseAddress';
import { VersionTag } from '@/ui/addresses/VersionTag';
import { Press } from '@/ui/components/Press';
import { coinsText } from '@/ui/format/amountTexts';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { coinsQuery } from '../data/holdings';
import type { MissingWallet } from '../data/missingWallets';

interface VersionRowProps {
  wallet: MissingWallet;
  isChosen: boolean;
  onToggle: () => void;
}

/** A wallet that a recovery phrase opens, with what it holds. */
export function VersionRow({ wallet: { address, version }, isChosen, onToggle }: VersionRowProps) {
  const theme = useTheme();
  const network = useNetwork();
  // Undefined until the first answer is there; the row then shows a tilde and the symbol in place
  // of an amount. An account that holds nothing is still an object, so a balance of 0 is shown as
  // an amount and not as unknown.
  const account = useQuery(coinsQuery(address, network)).data?.account;
  // The text depends on the network and on the non-bounceable form, so the same address reads
  // differently on testnet. Only its first and last four characters are shown, which is enough to
  // compare but not to copy.
  const text = address.toString({ testOnly: network.isTestnet, bounceable: false });
  return (
    <Press
      role="checkbox"
      checked={isChosen}
      onPress={onToggle}
      pressedStyle={styles.pressed}
      style={[styles.row, { backgroundColor: theme.surfaceOnElevation }]}
    >
      <View style={styles.texts}>
        <View style={styles.line}>
          <Text style={[Typography.semiBold17_24, { color: theme.textPrimary }]}>
            {ellipsiseAddress(text, { start: 4, end: 4 })}
          </Text>
          <VersionTag version={version} />
        </View>
        <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>
          {account ? coinsText(BigInt(account.balance.coins)) : `~ ${NATIVE_DISPLAY_SYMBOL}`}
        </Text>
      </View>
      <View style={[styles.box, { backgroundColor: isChosen ? theme.accent : theme.divider }]}>
        {isChosen ? <Icon name="check" size={20} color={theme.white} /> : null}
      </View>
    </Press>
  );
}

/**
 * `texts` takes all the width that is left, which holds the box at the right edge however long the
 * balance is.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', padding: 20, borderRadius: 20 },
  pressed: { opacity: 0.6 },
  texts: { flex: 1, gap: 2 },
  line: { flexDirection: 'row', alignItems: 'center' },
  box: { width: 24, height: 24, borderRadius: 4, alignItems: 'center', justifyContent: 'center' },
});

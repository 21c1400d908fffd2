/*
 * Building blocks for the top of a transfer's preview: the large avatar, the line with name and
 * address, the operation, and the amount or what stands in for it. They keep no state of their
 * own. A screen picks those that fit its transfer and passes in a party or an operation that is
 * already resolved.
 */
import { StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/t';
import { useExtraCurrencyMap } from '@/sync/jettons/useExtraCurrencyMap';
import type { OperationText } from '@/sync/transfers/resolveOperation';
import type { Address } from '@/ton/address';
import type { ExtraCurrency } from '@/ton/tlb/currency';
import { AddressComponent } from '@/ui/addresses/AddressComponent';
import { operationText, unitsText } from '@/ui/format/amountTexts';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { HEAD_AVATAR_SIZE, HeadAmount, type Sign } from '@/ui/transfer/HeadCard';
import { PartyAvatar, type PartyAvatarProps } from '../../components/PartyAvatar';
import type { Counterparty } from '../../data/counterparty';

// What stands in the first card of a preview.

const badge = { size: 28, borderWidth: 2, position: 'bottom' } as const;

/**
 * Wraps the shared avatar with the size, border and badge look of the head card, and leaves room
 * underneath when a badge is expected there.
 */
export function PreviewAvatar(props: Pick<PartyAvatarProps, 'party' | 'forced' | 'spam' | 'verified'>) {
  const theme = useTheme();
  const { party, forced, spam, verified } = props;
  // The badge sits at the bottom edge, so the margin must be there just when it is. The user's own
  // wallet counts in any case. A forced avatar counts only if it is proven, and then nothing else
  // is asked. Otherwise the party must not be spam, and must be verified, a contact or known: a
  // contact marked as spam, with no forced avatar, gets no margin.
  const hasBadge = party?.isOwn || (forced ? forced.proven : !spam && (verified || party?.contact || party?.known));
  return (
    <View style={hasBadge ? styles.aboveBadge : null}>
      <PartyAvatar
        {...props}
        size={HEAD_AVATAR_SIZE}
        icProps={badge}
        borderWidth={2.5}
        borderColor={theme.surfaceOnElevation}
        showSpamBadge
      />
    </View>
  );
}

/** The party's name, if it has one, and its short address. */
export function NameLine({ party: { name, shown } }: { party: Counterparty }) {
  // Only the name may shrink, so a long one is cut to a single line while the address beside it
  // keeps its width. Without a name, the address stands alone.
  const theme = useTheme();
  return (
    <View style={styles.name}>
      {name ? (
        <Text numberOfLines={1} style={[Typography.regular17_24, styles.shrinks, { color: theme.textPrimary }]}>
          {name}
        </Text>
      ) : null}
      <Text style={[Typography.regular17_24, { color: theme.textSecondary }]}>
        <AddressComponent address={shown} />
      </Text>
    </View>
  );
}

/** It may name an amount, which is never cut. */
export function OperationLine({ op }: { op: OperationText }) {
  const theme = useTheme();
  return (
    <Text style={[Typography.regular15_20, styles.operation, { color: theme.textSecondary }]}>{operationText(op)}</Text>
  );
}

/** In place of the amount. */
export const FailedLine = () => <HeadAmount color={useTheme().accentRed}>{t('tx.failed')}</HeadAmount>;

interface ExtraCurrencyAmountsProps {
  carried: ExtraCurrency | null | undefined;
  owner: Address;
  sign?: Sign;
  color?: string;
}

/** A line for each currency that the owner's hints know. */
export function ExtraCurrencyAmounts({ carried, owner, sign, color }: ExtraCurrencyAmountsProps) {
  // The hook may have no map to give, and the empty object then makes this an empty list that
  // draws nothing. All lines share the same sign and colour, while the decimals and symbol come
  // from each currency's own `preview`.
  return Object.values(useExtraCurrencyMap(carried, owner) ?? {}).map(({ amount, preview }) => (
    <HeadAmount key={preview.id} sign={sign} color={color}>
      {unitsText(amount, preview)}
    </HeadAmount>
  ));
}

const styles = StyleSheet.create({
  aboveBadge: { marginBottom: 10 },
  name: { maxWidth: '100%', flexDirection: 'row', gap: 6 },
  shrinks: { flexShrink: 1 },
  operation: { maxWidth: '100%', marginTop: 2, textAlign: 'center' },
});

/*
 * Lists a card for each pool with something to collect, and pressing one opens the withdrawal form
 * already filled in. The positions come from `useStakingActive`, while the texts and the press
 * handler come from `useReadyWithdrawal`, which also watches for a message already under way to
 * that pool. Nothing is drawn while positions are unread or when none has anything ready.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { useKnownPools } from '@/sync/parties/knownPools';
import type { StakingPoolMember } from '@/sync/staking/nominatorPool';
import type { Address } from '@/ton/address';
import { Press } from '@/ui/components/Press';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { Worth } from '../../components/Worth';
import { roundedText } from '../../data/amountText';
import { useStakingActive } from '../../data/positions';
import { useReadyWithdrawal } from '../../nominator/data/useReadyWithdrawal';

interface WithdrawReadyProps {
  address: Address;
  isLedger?: boolean;
}

/** Home's notice of each nominator pool that holds a withdrawal ready. */
export function StakingWithdrawReady({ address, isLedger }: WithdrawReadyProps) {
  // Only `withdraw` counts here; a pool with just a balance or a pending withdrawal gets no card.
  // The amount is a bigint, which JavaScript can compare with the number 0.
  const ready = useStakingActive(address).positions?.filter(({ withdraw }) => withdraw > 0);
  if (!ready?.length) return null;
  return (
    <View style={styles.list}>
      {ready.map((member) => (
        <ReadyCard key={member.pool} address={address} member={member} isLedger={isLedger} />
      ))}
    </View>
  );
}

/**
 * A component of its own because each card calls hooks for its pool, and the number of pools can
 * change between renders.
 */
function ReadyCard({ address, member, isLedger }: WithdrawReadyProps & { member: StakingPoolMember }) {
  const theme = useTheme();
  // The name goes into a template string, where a missing one would otherwise be printed as
  // "undefined".
  const name = useKnownPools(useNetwork().isTestnet).get(member.pool)?.name ?? '';
  // A missing `onPress` means that a message is on its way: the card is then disabled and its note
  // turns from the accent colour to grey. A `withdraw` of 30n would reach the form as the text
  // "30".
  const { title, note, onPress } = useReadyWithdrawal(address, member, isLedger);
  return (
    <Press
      role="button"
      disabled={!onPress}
      onPress={onPress}
      style={[styles.card, { backgroundColor: theme.surfaceOnBg }]}
    >
      <Text style={[Typography.semiBold17_24, { color: theme.textPrimary }]}>
        {`${t('products.staking.earnings')}: ${name}`}
      </Text>
      <View style={styles.row}>
        <View style={styles.texts}>
          <Text style={[Typography.medium17_24, { color: theme.textSecondary }]}>{title}</Text>
          <Text style={[Typography.medium15_20, { color: onPress ? theme.accent : theme.textSecondary }]}>{note}</Text>
        </View>
        <View style={styles.amount}>
          <Text style={[Typography.semiBold17_24, { color: theme.accentGreen }]}>
            {`${roundedText(member.withdraw)} ${NATIVE_DISPLAY_SYMBOL}`}
          </Text>
          <Worth amount={member.withdraw} />
        </View>
      </View>
    </Press>
  );
}

/**
 * The amount may take at most 60% of the row, so a long one can't squeeze out the texts beside it.
 */
const styles = StyleSheet.create({
  list: { gap: 16, paddingHorizontal: 16 },
  card: { gap: 2, paddingHorizontal: 20, paddingVertical: 16, borderRadius: 20 },
  row: { flexDirection: 'row', alignItems: 'flex-end', gap: 12 },
  texts: { flex: 1 },
  amount: { alignItems: 'flex-end', maxWidth: '60%' },
});

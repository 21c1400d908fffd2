/*
 * Offers the account's pools as radio rows in a sheet. A tap hands the pool to the callback from
 * the route and closes the sheet. The choice isn't kept here: the mark follows the route's current
 * pool, and the opener decides what to do with the new one.
 */
import { ScrollView, StyleSheet, Text, useWindowDimensions } from 'react-native';
import { t } from '@/i18n/t';
import { fragment, useParams } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useStakingPoolMembers, useStakingPoolParams } from '@/sync/staking/nominatorPool';
import { SelectionMark } from '@/ui/components/SelectionMark';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { PoolRow } from '../components/PoolRow';
import { StakingSheet } from '../components/StakingSheet';
import { netApy, poolLine } from '../data/apyText';
import { useAccountOrLeave } from '../data/useAccountOrLeave';
import { usePoolApy } from '../data/yields';

/** Lets the user pick one of the nominator pools in which the account has a balance. */
export const StakingPoolSelectorFragment = fragment(StakingPoolSelector);

/** Of the window, by the number of rows. */
const parts = [1, 0.5, 0.52, 0.7];

/**
 * The sheet's height depends on the number of rows: on a window 800 high, one row gives 400 and
 * two give floor(800 * 0.52) = 416. Four or more run past the end of the table and take the full
 * height.
 */
function StakingPoolSelector() {
  const theme = useTheme();
  const window = useWindowDimensions();
  const { goBack } = useTypedNavigation();
  const { current, callback } = useParams<'StakingPoolSelector'>();
  // Filtered before the height is looked up, so pools with a zero balance take neither a row nor
  // space.
  const members = useStakingPoolMembers(useAccountOrLeave()?.address).filter(({ balance }) => balance > 0);

  // Tells the opener first and leaves afterwards. Tapping the pool that is already chosen does the
  // same.
  const choose = (pool: string) => {
    callback(pool);
    goBack();
  };
  return (
    <StakingSheet height={Math.floor(window.height * (parts[members.length] ?? 1))}>
      <Text role="heading" style={[Typography.semiBold32_38, styles.title, { color: theme.textPrimary }]}>
        {t('products.staking.activePools')}
      </Text>
      <ScrollView role="radiogroup" alwaysBounceVertical={false} contentContainerStyle={styles.rows}>
        {members.map(({ pool }) => (
          <Choice key={pool} pool={pool} isChosen={pool === current} onPress={() => choose(pool)} />
        ))}
      </ScrollView>
    </StakingSheet>
  );
}

/**
 * A component for each row, because the hooks for the fee and the yield take one pool. Called
 * inside the map above, their number would change with the list, which React doesn't allow.
 */
function Choice({ pool, isChosen, onPress }: { pool: string; isChosen: boolean; onPress: () => void }) {
  const poolFee = useStakingPoolParams(pool)?.poolFee;
  const apy = netApy(usePoolApy(pool), poolFee);
  return (
    <PoolRow
      pool={pool}
      line={poolLine({ pool, apy, poolFee, namesFee: true })}
      end={<SelectionMark selected={isChosen} />}
      isChosen={isChosen}
      onPress={onPress}
    />
  );
}

const styles = StyleSheet.create({
  title: { marginBottom: 16 },
  rows: { gap: 16 },
});

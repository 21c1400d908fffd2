/*
 * Shows the account's stake in one nominator pool and its profit over a chosen period, as figures
 * and as a chart. The period is the screen's only state: choosing another makes `useNominatorInfo`
 * read for it, and the result feeds both the profit pill and the chart. The balance comes from the
 * pool's member data instead, so it doesn't depend on the period. During loading the chart draws
 * placeholder points and the period tabs are disabled.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { t } from '@/i18n/t';
import { fragment, useParams } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useStakingPoolMember } from '@/sync/staking/nominatorPool';
import { AmountLine } from '@/ui/assets/AmountLine';
import { Press } from '@/ui/components/Press';
import { ReAnimatedCircularProgress } from '@/ui/components/ReAnimatedCircularProgress';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { LoadingNote } from '@/ui/feedback/WaitNote';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { PriceComponent } from '@/ui/format/PriceComponent';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { type NominatorPeriod, useNominatorInfo } from '../data/nominatorInfo';
import { balanceOf, NO_STAKE } from '../data/position';
import { ProfitChart } from './components/ProfitChart';
import { extractLabels, formatPoints, placeholderPoints } from './data/chart';

/** What an account has earned in one nominator pool, over time. */
export const StakingAnalyticsFragment = fragment(StakingAnalytics);

/**
 * The tabs appear in this order. Each name also ends a translation key, such as
 * `products.staking.analytics.labels.week`, so a new period needs a text of its own.
 */
const periods: NominatorPeriod[] = ['week', 'month', 'year', 'allTime'];

function StakingAnalytics() {
  const { goBack } = useTypedNavigation();
  const { pool } = useParams<'StakingAnalytics'>();
  const owner = useScreenAccount()?.address;
  const [period, setPeriod] = useState<NominatorPeriod>('week');
  const balance = balanceOf(useStakingPoolMember(pool, owner));
  const { data, isLoading } = useNominatorInfo(pool, owner, period);
  // Also called while `data` is undefined. The labels are made from these points even when the
  // chart draws placeholders.
  const points = formatPoints(data);
  // The profit has three cases: undefined without data, which hides its pill, `NO_STAKE` when the
  // data has no profit for this nominator, and otherwise the amount itself.
  return (
    <View style={styles.screen}>
      <SheetHeader title={t('products.staking.analytics.analyticsTitle')} onClosePressed={goBack} />
      <ScrollView alwaysBounceVertical={false} contentContainerStyle={styles.content}>
        <Summary balance={balance} profit={data && (data.nominator?.profitAmount ?? NO_STAKE)} />
        {/* Below the chart a small phone wouldn't show it. */}
        {data ? null : <LoadingNote />}
        <ProfitChart
          points={isLoading ? placeholderPoints(period) : points}
          labels={extractLabels(points, period)}
          isLoading={isLoading}
        />
        <View role="tablist" style={[styles.periods, isLoading && styles.waiting]}>
          {periods.map((one) => (
            <PeriodButton
              key={one}
              title={t(`products.staking.analytics.labels.${one}`)}
              isChosen={one === period}
              isLoading={isLoading}
              onPress={() => setPeriod(one)}
            />
          ))}
        </View>
      </ScrollView>
    </View>
  );
}

/** Both in nanotons, and undefined while they aren't known. */
function Summary({ balance, profit }: { balance: bigint | undefined; profit: bigint | undefined }) {
  const theme = useTheme();
  // Shared by both pills, so that the balance's worth and the profit look alike.
  const onPill = { color: theme.textPrimary };
  const pill = { backgroundColor: theme.divider };
  // Undefined hides a pill, but zero is shown, and a profit of zero gets a plus sign. The inner
  // price of the profit is transparent because the view around it, which also holds the icon,
  // draws the background. The row has a minimum height, so the card doesn't collapse while both
  // pills are missing.
  return (
    <View style={[styles.card, { backgroundColor: theme.surfaceOnElevation }]}>
      <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>{t('common.today')}</Text>
      <AmountLine
        value={balance}
        symbol={NATIVE_DISPLAY_SYMBOL}
        precision={4}
        theme={theme}
        style={Typography.semiBold27_32}
        symbolStyle={[Typography.semiBold17_24, { color: theme.textSecondary }]}
      />
      <View style={styles.pills}>
        {balance === undefined ? null : (
          <PriceComponent amount={balance} theme={theme} style={pill} textStyle={onPill} />
        )}
        {profit === undefined ? null : (
          <View style={[styles.profit, pill]}>
            <Icon name="profit" size={16} color={theme.accentGreen} />
            <PriceComponent
              amount={profit}
              prefix={profit < 0 ? '' : '+'}
              theme={theme}
              style={styles.plain}
              textStyle={onPill}
            />
          </View>
        )}
      </View>
    </View>
  );
}

interface PeriodButtonProps {
  title: string;
  isChosen: boolean;
  /**
   * The same for all tabs, not just the chosen one: none can be pressed until the current period
   * has loaded.
   */
  isLoading: boolean;
  onPress: () => void;
}

function PeriodButton({ title, isChosen, isLoading, onPress }: PeriodButtonProps) {
  const theme = useTheme();
  // Colours the title and also the spinner that replaces it.
  const color = isChosen ? theme.textOnsurfaceOnDark : theme.textSecondary;
  // Only the chosen tab trades its title for a spinner. The label keeps the title, so the tab
  // still has a name for screen readers meanwhile.
  return (
    <Press
      role="tab"
      label={title}
      selected={isChosen}
      disabled={isLoading}
      onPress={onPress}
      style={[styles.period, { backgroundColor: isChosen ? theme.accent : theme.surfaceOnElevation }]}
    >
      {isChosen && isLoading ? (
        <ReAnimatedCircularProgress size={14} color={color} progress={0.8} infiniteRotate />
      ) : (
        <Text style={[Typography.medium15_20, { color }]}>{title}</Text>
      )}
    </Press>
  );
}

/**
 * The tabs share the row's width equally and have a fixed height, so swapping a title for the
 * spinner doesn't move the layout.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  content: { gap: 22, paddingHorizontal: 16, paddingVertical: 22 },
  card: { gap: 2, marginBottom: 10, padding: 20, borderRadius: 20 },
  pills: { flexDirection: 'row', flexWrap: 'wrap', gap: 10, minHeight: 28, marginTop: 8 },
  profit: { flexDirection: 'row', alignItems: 'center', paddingLeft: 10, borderRadius: 16 },
  plain: { paddingLeft: 6, backgroundColor: 'transparent' },
  periods: { flexDirection: 'row', gap: 12 },
  waiting: { opacity: 0.9 },
  period: { flex: 1, alignItems: 'center', justifyContent: 'center', height: 36, borderRadius: 10 },
});

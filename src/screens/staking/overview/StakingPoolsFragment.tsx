/*
 * Holds a loading state until both the account and the staking config are there, then lets the
 * list below the header mount. That list reads the account's pool records and the table of known
 * pools, has `poolBlocks` sort them into blocks, and draws one card for each block it gets back.
 * USDe stands above them under its own heading, only while it is offered, and doesn't pass through
 * `poolBlocks`. Rows get their balances from the blocks, while the liquid cards are given just the
 * account's address.
 */
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { MaestraEvent } from '@/core/analytics/marketing';
import type { ScreenAccount } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { fragment } from '@/navigation/fragment';
import { useTabBarOverlap } from '@/navigation/tabBar';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useTrackPageView } from '@/navigation/useTrackPageView';
import { useKnownPools } from '@/sync/parties/knownPools';
import { useIsUSDeOffered } from '@/sync/prices/usde';
import { useStakingPoolMembers } from '@/sync/staking/nominatorPool';
import { useStakingWalletConfig } from '@/sync/staking/walletConfig';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { useStatusBarOnFocus } from '@/ui/components/useStatusBarOnFocus';
import { Loading } from '@/ui/feedback/Loading';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { useAccountOrLeave } from '../data/useAccountOrLeave';
import { LiquidStakingPool } from '../liquid/components/LiquidStakingPool';
import { StakingPool } from '../nominator/components/StakingPool';
import { joinActions } from '../nominator/data/joining';
import { LiquidUSDeStakingPool } from '../usde/components/LiquidUSDeStakingPool';
import { PoolsBlock } from './components/PoolsBlock';
import { TextAction } from './components/TextAction';
import { type PoolBlock, poolBlocks } from './data/poolBlocks';

/** All pools, for choosing where to stake. */
export const StakingPoolsFragment = fragment(StakingPoolsScreen);

/**
 * The `fragment` call above can name this function because function declarations are hoisted. As a
 * `const` arrow it would not yet be initialised there, and loading the module would throw.
 */
function StakingPoolsScreen() {
  const theme = useTheme();
  const { top } = useSafeAreaInsets();
  const { goBack } = useTypedNavigation();
  const account = useAccountOrLeave();
  // Only the recommended pool needs its answer.
  const config = useStakingWalletConfig(account?.address);
  // Only `undefined` counts as waiting, so a config without a recommended pool still opens the
  // list, just without a "best" block. The header's title changes at the same moment.
  const isReady = config !== undefined;
  useStatusBarOnFocus();
  useTrackPageView(MaestraEvent.ViewStakingPage);
  return (
    <View style={[styles.fill, { paddingTop: top, backgroundColor: theme.backgroundPrimary }]}>
      <ScreenHeader
        title={t(isReady ? 'products.staking.earnings' : 'products.staking.title')}
        onBackPressed={goBack}
        style={styles.header}
      />
      {account && isReady ? (
        <Pools account={account} recommended={config?.recommended} />
      ) : (
        <View style={styles.waiting}>
          <Loading />
        </View>
      )}
    </View>
  );
}

/**
 * Kept apart from the screen so that its hooks run only once there is an account, and can take
 * `account.address` without a check.
 */
function Pools({ account, recommended }: { account: ScreenAccount; recommended: string | undefined }) {
  const tabBar = useTabBarOverlap();
  const known = useKnownPools(useNetwork().isTestnet);
  const members = useStakingPoolMembers(account.address);
  const hasUsde = useIsUSDeOffered();

  // These must stay exactly two children, a heading and one card, because the sticky indices below
  // count on it.
  const usde = [
    <SectionHeader key="usde" title={t('products.staking.usdeTitle')} />,
    <PoolsBlock
      key="liquid-usde"
      title={t('products.staking.pools.liquidUsde')}
      description={t('products.staking.pools.liquidUsdeDescription')}
    >
      <LiquidUSDeStakingPool member={account.address} isLedger={account.isLedger} isListed />
    </PoolsBlock>,
  ];
  // The indices are positions among the scroll view's children. With USDe they are heading 0, card
  // 1, heading 2, so 0 and 2 stick; without it the TON heading is child 0. A child added before
  // either heading shifts these numbers. The bottom padding lets the last card scroll clear of the
  // tab bar.
  return (
    <ScrollView stickyHeaderIndices={hasUsde ? [0, 2] : [0]} contentContainerStyle={{ paddingBottom: tabBar + 8 }}>
      {[
        ...(hasUsde ? usde : []),
        <SectionHeader key="ton" title={t('products.staking.title')} />,
        ...poolBlocks(members, recommended, known).map((block) => (
          <Block key={block.kind} block={block} account={account} />
        )),
      ]}
    </ScrollView>
  );
}

function SectionHeader({ title }: { title: string }) {
  // The heading sticks while cards scroll beneath it, so it needs an opaque background of the
  // screen's own colour.
  const { textPrimary: color, backgroundPrimary: backgroundColor } = useTheme();
  return (
    <Text role="heading" aria-level={2} style={[Typography.semiBold20_28, styles.section, { color, backgroundColor }]}>
      {title}
    </Text>
  );
}

/**
 * A row's balance already includes what is being deposited: 5 staked and 2 pending arrive here as
 * 7. The account's address goes only to the liquid card.
 */
function Block({ block, account: { address, isLedger } }: { block: PoolBlock; account: ScreenAccount }) {
  const { isTestnet } = useNetwork();
  const navigation = useTypedNavigation();
  const { kind } = block;
  // The kind is part of the translation key, so a new kind needs a title under that name, and a
  // description too unless it is excepted below.
  const title = t(`products.staking.pools.${kind}`);
  return (
    <PoolsBlock
      title={title}
      isBeta={kind === 'liquid'}
      description={kind === 'active' || kind === 'best' ? undefined : t(`products.staking.pools.${kind}Description`)}
      action={
        kind === 'club' || kind === 'team' ? (
          <TextAction
            title={t(kind === 'club' ? 'products.staking.pools.joinClub' : 'products.staking.pools.joinTeam')}
            onPress={() => joinActions[kind](navigation, isTestnet)}
          />
        ) : null
      }
    >
      {block.kind === 'liquid' ? (
        <LiquidStakingPool member={address} isLedger={isLedger} isListed />
      ) : (
        block.rows.map((row) => <StakingPool key={row.pool} {...row} isLedger={isLedger} isListed />)
      )}
    </PoolsBlock>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  waiting: { flex: 1, justifyContent: 'center', padding: 16 },
  header: { paddingHorizontal: 16 },
  section: { paddingHorizontal: 16, paddingTop: 8, paddingBottom: 12 },
});

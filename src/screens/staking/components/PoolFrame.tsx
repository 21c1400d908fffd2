/*
 * Lays out a pool's screen: a fixed header, and below it a scrolled band with the stake, a row of
 * actions and the cards. The caller supplies the figures, the pills, the cards and the functions
 * behind the buttons. The frame itself finds the pool's name and the transfers under way to it,
 * and keeps just one piece of state, whether a pull to refresh is running. Both the header and the
 * band use the same unchanging background, so they look like one surface.
 */
import { type ReactNode, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { useTabBarOverlap, useToastMargin } from '@/navigation/tabBar';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import { useKnownPools } from '@/sync/parties/knownPools';
import type { Address } from '@/ton/address';
import { WalletAddress } from '@/ui/addresses/WalletAddress';
import { ActionBar, ActionButton } from '@/ui/assets/ActionBar';
import { ACTION_ROW_HEIGHT } from '@/ui/assets/cardLayout';
import { BackButton } from '@/ui/components/BackButton';
import { HeaderButton } from '@/ui/components/HeaderButton';
import { PerfText } from '@/ui/components/PerfText';
import { Press } from '@/ui/components/Press';
import { RefreshControl } from '@/ui/components/RefreshControl';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { useStatusBarOnFocus } from '@/ui/components/useStatusBarOnFocus';
import { UnreadAmount } from '@/ui/format/UnreadAmount';
import { ValueComponent } from '@/ui/format/ValueComponent';
import { Icon } from '@/ui/icons/Icon';
import { Places } from '@/ui/sections/Places';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { PendingTransactionsList } from '../../history/pending/components/PendingTransactions';
import { openPoolPage } from '../data/pages';
import { usePoolTransfers } from '../data/usePoolTransfers';

interface PoolFrameProps {
  pool: Address;
  /** Makes the pool's name a control. */
  onSwitch?: () => void;
  /** The stake in billionths. Undefined while it isn't known. */
  amount: bigint | undefined;
  symbol: string;
  /**
   * Their row keeps a height of at least 28, so the address below doesn't jump when a single line
   * of pills up to that height arrives late.
   */
  pills: ReactNode;
  /** So many of the address's last characters show. */
  addressEnd: number;
  /** A button without its function is dimmed. */
  onTopUp?: () => void;
  onWithdraw?: () => void;
  /**
   * Required, so this button is never dimmed, unlike the two beside it.
   */
  onCalculate: () => void;
  /**
   * Called on a pull. The refresh mark stays until the promise resolves.
   */
  refresh: () => Promise<unknown>;
  /** The first card, above the transfers that are under way. */
  lead: ReactNode;
  /** Where else than to the pool itself its transfers go. */
  otherTargets?: readonly Address[];
  /**
   * Cards that follow the transfers under way.
   */
  children: ReactNode;
}

/** The screen of a pool of any kind. */
export function PoolFrame(props: PoolFrameProps) {
  const { pool, onSwitch, amount, symbol, pills, addressEnd, onTopUp, onWithdraw, onCalculate } = props;
  const { refresh, lead, otherTargets, children } = props;
  const theme = useTheme();
  const account = useScreenAccount();
  // Added to the bottom padding of the scrolled content, so that the last card can be scrolled
  // clear of the tab bar: an overlap of 80 gives 80 + 24 = 104.
  const tabBar = useTabBarOverlap();
  const marginBottom = useToastMargin();
  // The pool always counts as a target, and `otherTargets` only adds to it. The hook has to run
  // even without an account; the list further down is drawn only when there is one.
  const transfers = usePoolTransfers(account?.addressString ?? '', [pool, ...(otherTargets ?? [])]);
  // Set by a pull alone, so data that is refreshed for another reason shows no mark.
  const [refreshing, setRefreshing] = useState(false);
  // The header lies beneath the status bar on a dark background, which calls for light content
  // there.
  useStatusBarOnFocus('light');

  const onRefresh = () => {
    setRefreshing(true);
    refresh().then(() => setRefreshing(false));
  };
  // Shared by the band and, on iOS, by a strip above it. The strip reaches from -1000 to 0, so
  // pulling the content down uncovers the band's colour and not the screen's.
  const dark = { backgroundColor: theme.backgroundUnchangeable };
  // The header stands outside the scroll view and stays in place. Only an undefined amount gets
  // the placeholder, whose line height of 38 equals that of the figure, so the band keeps its
  // height; a stake of 0n is drawn as a number. `Places` is keyed by the pool, so a switch to
  // another pool mounts it anew and carries nothing over from the previous one.
  return (
    <View style={[styles.screen, { backgroundColor: theme.backgroundPrimary }]}>
      <StakingPoolHeader pool={pool} onSwitch={onSwitch} />
      <ScrollView
        alwaysBounceVertical
        showsVerticalScrollIndicator={false}
        contentContainerStyle={{ paddingBottom: tabBar + 24 }}
        refreshControl={
          <RefreshControl
            refreshing={refreshing}
            onRefresh={onRefresh}
            tintColor={theme.iconUnchangeable}
            style={styles.mark}
          />
        }
      >
        {isIos ? <View style={[styles.above, dark]} /> : null}
        <View style={[styles.band, dark]}>
          <View testID="stake" style={styles.amount}>
            {amount === undefined ? (
              <UnreadAmount lineHeight={38} />
            ) : (
              <PerfText
                numberOfLines={1}
                adjustsFontSizeToFit
                style={[Typography.semiBold32_38, { color: theme.textUnchangeable }]}
              >
                <ValueComponent value={amount} precision={4} centFontStyle={{ color: theme.textSecondary }} />
                <Text style={{ color: theme.textSecondary }}>{` ${symbol}`}</Text>
              </PerfText>
            )}
          </View>
          <View style={styles.pills}>{pills}</View>
          <WalletAddress
            address={pool}
            theme={theme}
            bounceable
            ellipsize={{ start: 4, end: addressEnd }}
            addressNameType="pool"
            disableContextMenu
            copyOnPress
            withCopyIcon
            copyToastProps={{ marginBottom }}
            textStyle={[Typography.regular15_20, { color: theme.textUnchangeable }]}
            style={styles.address}
          />
        </View>
        <ActionBar theme={theme} isOnCard>
          <ActionButton
            theme={theme}
            icon="plus"
            title={t('products.staking.actions.top_up')}
            isDisabled={!onTopUp}
            onPress={onTopUp}
          />
          <ActionButton
            theme={theme}
            icon="minus"
            title={t('products.staking.actions.withdraw')}
            isDisabled={!onWithdraw}
            onPress={onWithdraw}
          />
          <ActionButton
            theme={theme}
            icon="calculator"
            title={t('products.staking.actions.calc')}
            onPress={onCalculate}
          />
        </ActionBar>
        <View style={styles.cards}>
          {lead}
          <Places key={`${pool}`} gap={styles.cards.gap}>
            {account && transfers.length > 0 ? (
              <PendingTransactionsList txs={transfers} owner={account.addressString} isLedger={account.isLedger} />
            ) : null}
          </Places>
          {children}
        </View>
      </ScrollView>
    </View>
  );
}

/**
 * The bar with the way back, the pool's name and a button for its page. The name comes from the
 * known pools of the current network; for a pool that isn't among them the title stays empty and
 * `openPoolPage` gets no link.
 */
function StakingPoolHeader({ pool, onSwitch }: Pick<PoolFrameProps, 'pool' | 'onSwitch'>) {
  const theme = useTheme();
  const { isTestnet } = useNetwork();
  const { top } = useSafeAreaInsets();
  const navigation = useTypedNavigation();
  // The pools are looked up by the address as text, so it has to be written for the same network
  // as the one whose pools are asked for.
  const known = useKnownPools(isTestnet).get(pool.toString({ testOnly: isTestnet }));

  const onDark = { backgroundColor: theme.surfaceOnDark };
  const name = (
    <Text
      role="heading"
      numberOfLines={1}
      style={[Typography.semiBold17_24, styles.name, { color: theme.textOnsurfaceOnDark }]}
    >
      {known?.name}
    </Text>
  );
  // With `onSwitch` the title is a button with a chevron, and has its background even while the
  // name is missing. Without it the background waits for a known pool, so no empty pill is drawn.
  return (
    <ScreenHeader
      leftButton={<BackButton style={onDark} iconTintColor={theme.iconUnchangeable} />}
      titleComponent={
        onSwitch ? (
          <Press role="button" onPress={onSwitch} style={[styles.title, onDark]}>
            {name}
            <Icon name="chevronDown" size={16} color={theme.iconUnchangeable} />
          </Press>
        ) : (
          <View style={[styles.title, known && onDark]}>{name}</View>
        )
      }
      rightButton={
        <HeaderButton
          label={t('products.staking.moreInfo')}
          onPress={() => openPoolPage(navigation, known?.webLink)}
          style={onDark}
        >
          <Icon name="info" size={16} color={theme.iconUnchangeable} />
        </HeaderButton>
      }
      style={[styles.header, { paddingTop: top, backgroundColor: theme.backgroundUnchangeable }]}
    />
  );
}

/**
 * `cards.gap` is also handed to `Places`, so one number spaces both the cards and what is inside
 * it. In `above`, `top` and `height` must stay opposite numbers, or the strip would leave a gap
 * over the band or overlap it. `name` may shrink so that a long name is cut short within the 70%
 * of `title` and the chevron keeps its room.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  header: { paddingHorizontal: 16 },
  title: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    maxWidth: '70%',
    height: 32,
    paddingHorizontal: 14,
    borderRadius: 16,
  },
  name: { flexShrink: 1 },
  // Else iOS would draw it behind the band.
  mark: { zIndex: 1 },
  above: { position: 'absolute', top: -1000, left: 0, right: 0, height: 1000 },
  band: {
    alignItems: 'center',
    paddingHorizontal: 16,
    paddingTop: 24,
    paddingBottom: ACTION_ROW_HEIGHT / 2 + 12,
    borderBottomStartRadius: 20,
    borderBottomEndRadius: 20,
  },
  amount: { maxWidth: '100%' },
  pills: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 8, minHeight: 28, marginTop: 12 },
  address: { gap: 6, marginTop: 4, paddingVertical: 8, opacity: 0.5 },
  cards: { gap: 16, padding: 16, paddingBottom: 0 },
});

import { FlashList, type FlashListRef } from '@shopify/flash-list';
import { type ReactElement, useEffect, useRef, useState } from 'react';
import { type NativeScrollEvent, StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/t';
import { useTabBarOverlap } from '@/navigation/tabBar';
import type { Unified } from '@/sync/history/unified';
import type { Feed } from '@/sync/history/useHistory';
import { ReAnimatedCircularProgress } from '@/ui/components/ReAnimatedCircularProgress';
import { RefreshControl } from '@/ui/components/RefreshControl';
import { renderStillScroll, StillWhileHidden } from '@/ui/components/StillWhileHidden';
import { LoadingNote } from '@/ui/feedback/WaitNote';
import { formatDate } from '@/ui/format/date';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { type Day, underDays, useToday } from '../data/days';
import { useTimeZone } from '../data/useTimeZone';
import { TransactionsSkeleton } from './TransactionsSkeleton';

type Entry = Unified<string, string, unknown>;

interface HistoryListProps<Item extends Entry> {
  feed: Feed<Item>;
  /** Rows are recycled: one keeps no state about its entry. Another function draws all of them again. */
  renderRow: (item: Item) => ReactElement | null;
  /** Scrolls with the rows. */
  header?: ReactElement;
  /** Once it is known that there are no entries. */
  empty: ReactElement;
  /** So many visible lengths before its end the list asks for more. */
  endDistance: number;
  /** Goes to its top whenever the number of pending transfers changes, and there are some. */
  followsPending?: boolean;
}

const typeOf = (item: Day | Entry) => (typeof item === 'number' ? 'day' : `${item.type}-${item.network}`);
const keyOf = (item: Day | Entry) => `${typeOf(item)}-${typeof item === 'number' ? item : item.id}`;

/** Any history: its entries under the titles of their days, page by page. */
export function HistoryList<Item extends Entry>(props: HistoryListProps<Item>) {
  return (
    <StillWhileHidden>
      {/* A row that stays as it is keeps the time that it has worked out. */}
      <List key={useTimeZone()} {...props} />
    </StillWhileHidden>
  );
}

function List<Item extends Entry>(props: HistoryListProps<Item>) {
  const { feed, renderRow, header, empty, endDistance, followsPending } = props;
  const { transactions, pendingCount, loading, hasNext, next, refresh } = feed;
  const tabBar = useTabBarOverlap();
  const today = useToday();
  const list = useRef<FlashListRef<Day | Item>>(null);
  const [refreshing, setRefreshing] = useState(false);
  // A scrolled list holds its rows still when an entry arrives. At the top that would put the entry out of sight, and on
  // the way there it would end the move.
  const [holds, setHolds] = useState(false);
  const offset = useRef(0);

  const followed = followsPending ? pendingCount : 0;
  const [lastFollowed, setLastFollowed] = useState(followed);
  if (followed !== lastFollowed) {
    setLastFollowed(followed);
    if (followed > 0) setHolds(false);
  }
  useEffect(() => {
    if (followed > 0) list.current?.scrollToTop({ animated: true });
  }, [followed]);

  // Entries that have no row can fill whole pages, and a list without rows never reaches its end.
  useEffect(() => {
    if (feed.transactions.length === 0 && feed.hasNext) feed.next();
  }, [feed]);

  const onScroll = ({ nativeEvent }: { nativeEvent: NativeScrollEvent }) => {
    const { y } = nativeEvent.contentOffset;
    if (y <= 0) setHolds(false);
    else if (!holds && y > offset.current) {
      // Else it would make up for all entries that came since it last held its rows.
      list.current?.prepareForLayoutAnimationRender();
      setHolds(true);
    }
    offset.current = y;
  };
  // Its end is in sight, or soon will be: so many entries were there when it asked for more.
  const [asked, setAsked] = useState<number>();
  const onEndReached = () => {
    setAsked(transactions.length);
    next();
  };
  const onRefresh = () => {
    setRefreshing(true);
    refresh().then(() => setRefreshing(false));
  };
  const renderItem = ({ item }: { item: Day | Item }) =>
    typeof item === 'number' ? <TransactionsSectionHeader title={formatDate(item)} /> : renderRow(item);

  return (
    <FlashList
      ref={list}
      testID="history"
      data={underDays(transactions)}
      extraData={today}
      renderItem={renderItem}
      keyExtractor={keyOf}
      getItemType={typeOf}
      ListHeaderComponent={header}
      ListEmptyComponent={loading || hasNext ? <TransactionsSkeleton /> : empty}
      ListFooterComponent={
        hasNext ? (
          <TransactionsListFooter isAwaited={asked === transactions.length} />
        ) : loading && transactions.length > 0 ? (
          <TransactionsSkeleton />
        ) : null
      }
      contentContainerStyle={{ paddingBottom: tabBar + 32 }}
      // Each spare cell draws another entry whenever one arrives. So many are enough to scroll without making new ones.
      maxItemsInRecyclePool={2}
      maintainVisibleContentPosition={{ disabled: !holds }}
      renderScrollComponent={renderStillScroll}
      onScroll={onScroll}
      onEndReached={onEndReached}
      onEndReachedThreshold={endDistance}
      refreshControl={<RefreshControl refreshing={refreshing} onRefresh={onRefresh} />}
    />
  );
}

function TransactionsSectionHeader({ title }: { title: string }) {
  const theme = useTheme();
  return (
    <Text role="heading" aria-level={2} style={[Typography.semiBold20_28, styles.day, { color: theme.textPrimary }]}>
      {title}
    </Text>
  );
}

function TransactionsListFooter({ isAwaited }: { isAwaited: boolean }) {
  const theme = useTheme();
  return (
    <View style={styles.footer}>
      <View role="progressbar" aria-label={t('common.loading')}>
        <ReAnimatedCircularProgress size={24} color={theme.iconPrimary} progress={0.8} infiniteRotate />
      </View>
      {isAwaited ? <LoadingNote /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  day: { paddingHorizontal: 16, paddingTop: 16, paddingBottom: 4 },
  footer: { minHeight: 64, padding: 16, gap: 12, alignItems: 'center', justifyContent: 'center' },
});

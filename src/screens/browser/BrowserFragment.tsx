/*
 * Lays out the title, the search box and the panes, and moves the latter two up as the pane in
 * sight scrolls. `BrowserTabs` reports an offset to `onScroll`, `headerShifts` turns it into two
 * target shifts, and shared values animate towards them. The targets live in a ref, so scrolling
 * doesn't render the screen again.
 */
import { useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n/t';
import { fragment } from '@/navigation/fragment';
import { useQRCodeHandler } from '@/navigation/links/useQRCodeHandler';
import { useToastMargin } from '@/navigation/tabBar';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { HeaderButton } from '@/ui/components/HeaderButton';
import { TabHeader } from '@/ui/components/TabHeader';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { BrowserTabs } from './components/BrowserTabs';
import { collapsedShifts, headerShifts } from './data/headerShifts';
import { BrowserSearch } from './search/components/BrowserSearch';

/** The tab "Browser": search, listings, and the web apps that have access to the wallet. */
export const BrowserFragment = fragment(BrowserScreen);

/** The search box with its margins. */
const SEARCH_HEIGHT = 60;
const giveWay = { duration: 250 };

function BrowserScreen() {
  const theme = useTheme();
  const { top } = useSafeAreaInsets();
  const { navigateScanner } = useTypedNavigation();
  const onScanned = useQRCodeHandler({ toastProps: { marginBottom: useToastMargin() } });
  const { searchStyle, rowStyle, onScroll } = useCollapsingHeader(top);

  // The panes are laid out taller by this shift, through the negative bottom margin, and so still
  // reach the end once moved up. With a top inset of 47 the shift is 44 + 47 - 16 = 75, which also
  // becomes the top margin, and the moved chips end exactly at the title's lower edge. With an
  // inset of 20 it is 56, and the search box's 60 decides the margin.
  const rowShift = collapsedShifts(top).row;
  return (
    <View style={[styles.screen, { backgroundColor: theme.backgroundPrimary }]}>
      <View style={[styles.title, { backgroundColor: theme.backgroundPrimary }]}>
        <TabHeader
          title={t('home.browser')}
          rightAction={
            <HeaderButton label={t('wallet.actions.scan')} onPress={() => navigateScanner({ callback: onScanned })}>
              <Icon name="scan" size={20} color={theme.iconNav} />
            </HeaderButton>
          }
        />
      </View>
      <View style={styles.body}>
        <Animated.View style={[styles.search, searchStyle]}>
          <BrowserSearch />
        </Animated.View>
        {/* The chips never end under the title, and no gap opens below the panes. */}
        <Animated.View
          style={[styles.body, { marginTop: Math.max(SEARCH_HEIGHT, rowShift), marginBottom: -rowShift }, rowStyle]}
        >
          <BrowserTabs onScroll={onScroll} />
        </Animated.View>
      </View>
    </View>
  );
}

function useCollapsingHeader(topInset: number) {
  // These are the goals of the animations, not the present positions. Comparing with a position in
  // mid-flight would start the 250 ms anew on each scroll event.
  const targets = useRef({ search: 0, row: 0 });
  const search = useSharedValue(0);
  const row = useSharedValue(0);
  return {
    searchStyle: useAnimatedStyle(() => ({ transform: [{ translateY: -search.get() }] }), [search]),
    rowStyle: useAnimatedStyle(() => ({ transform: [{ translateY: -row.get() }] }), [row]),
    onScroll: (offset: number) => {
      // With an inset of 47, an offset of 30 gives a search shift of 120 and a row shift of 75.
      // From 120 on, the row keeps its previous target, which is why the old targets are passed
      // in.
      const next = headerShifts(offset, topInset, targets.current);
      if (next.search !== targets.current.search) search.set(withTiming(next.search, giveWay));
      if (next.row !== targets.current.row) row.set(withTiming(next.row, giveWay));
      // Stored last, as both comparisons above need the previous targets.
      targets.current = next;
    },
  };
}

/**
 * The title's higher `zIndex` lets the search box and the chips slide behind it. The search box is
 * out of the flow and takes no room, hence the top margin of the panes.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, overflow: 'hidden' },
  title: { zIndex: 2 },
  body: { flex: 1 },
  search: { position: 'absolute', top: 8, left: 16, right: 16, zIndex: 1 },
});

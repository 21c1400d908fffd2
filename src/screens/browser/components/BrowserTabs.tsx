/*
 * Shows a row of chips and a strip of panes that slides sideways to the selected one. A chip
 * changes the selection, its index among the panes becomes the strip's position, and that times
 * the window's width is the shift. Every pane reports its scroll offset, but only that of the
 * selected pane reaches the header. The listings pane exists only while there are listings, so its
 * coming and going adjusts both selection and position.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { ScrollView, type ScrollViewInstance, StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { type TextKey, t } from '@/i18n/t';
import { isWeb } from '@/platform/os';
import { outOfReach } from '@/ui/components/outOfReach';
import { PressableChip } from '@/ui/components/PressableChip';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { COLLAPSE_OFFSET } from '../data/headerShifts';
import { type Pane, panesOf, selectionAfter } from '../data/panes';
import { BrowserListings } from '../listings/components/BrowserListings';
import { useBrowserListings } from '../listings/data/useListings';
import { BrowserConnections } from './BrowserConnections';
import { BrowserExtensions } from './BrowserExtensions';
import type { PaneProps } from './PaneScroll';

const titles = {
  listings: 'browser.listings.title',
  extensions: 'connections.extensions',
  connections: 'connections.connections',
} satisfies Record<Pane, TextKey>;

/** The chips over their panes, which stand side by side and keep their places. */
export function BrowserTabs({ onScroll }: PaneProps) {
  const { width } = useWindowDimensions();
  const listings = useBrowserListings();
  const hasListings = listings.length > 0;
  // The order has to match that of the frames rendered below, since an index in this list is used
  // as a place in the strip.
  const panes = panesOf(hasListings);

  const [selected, select] = useState(panes[0]!);
  // Stays true from the first tap on a chip, so that `selectionAfter` can tell the user's choice
  // from the initial selection.
  const [isChosen, setChosen] = useState(false);
  const [hadListings, setHadListings] = useState(hasListings);
  // Setting state while rendering makes React start over before it renders the children, so no
  // frame shows a selection that doesn't fit the new panes. Updating `hadListings` is what ends
  // the repetition.
  if (hasListings !== hadListings) {
    setHadListings(hasListings);
    select(selectionAfter(selected, hasListings, isChosen));
  }

  const choose = (pane: Pane) => {
    setChosen(true);
    select(pane);
  };

  // The selection must be among the panes: a missing one would give -1 and push the strip a whole
  // width to the right. With a width of 390, place 1 shifts it by -390.
  const place = panes.indexOf(selected);
  const position = useSharedValue(0);
  const placed = useRef(hasListings);
  useEffect(() => {
    // When the first pane comes or goes, all places change and nothing should seem to move.
    position.set(placed.current === hasListings ? withTiming(place, { duration: 450 }) : place);
    // Updated after the comparison, so only the run in which the listings came or went jumps. If
    // extensions stays selected as they arrive, its place goes from 0 to 1 without a slide, while
    // a later tap slides for 450 ms.
    placed.current = hasListings;
  }, [place, hasListings, position]);
  const slid = useAnimatedStyle(() => ({ transform: [{ translateX: -position.get() * width }] }), [position, width]);

  // The last offset of each pane, kept for when it is selected again. A pane left at 500 is then
  // reported as 30, which collapses both the search box and the chips; 500 itself could leave the
  // chips where they were. A pane that has reported nothing counts as 0 and brings the whole
  // header back.
  const offsets = useRef<Partial<Record<Pane, number>>>({});
  // The header follows the pane in sight: one that can't scroll would never bring the search box back.
  useEffect(() => onScroll(Math.min(offsets.current[selected] ?? 0, COLLAPSE_OFFSET + 1)), [selected, onScroll]);
  const report = (pane: Pane, offset: number) => {
    offsets.current[pane] = offset;
    // A pane out of sight may report as well, as `EmptyPane` does with 0 when it mounts. Passing
    // that on would open the header over a scrolled pane.
    if (pane === selected) onScroll(offset);
  };

  return (
    <View style={[styles.fill, styles.window]}>
      <Chips panes={panes} selected={selected} onSelect={choose} />
      <Animated.View style={[styles.panes, { width: panes.length * width }, slid]}>
        {hasListings ? (
          <PaneFrame isShown={selected === 'listings'}>
            <BrowserListings
              listings={listings}
              isShown={selected === 'listings'}
              onScroll={(y) => report('listings', y)}
            />
          </PaneFrame>
        ) : null}
        <PaneFrame isShown={selected === 'extensions'}>
          <BrowserExtensions onScroll={(y) => report('extensions', y)} />
        </PaneFrame>
        <PaneFrame isShown={selected === 'connections'}>
          <BrowserConnections onScroll={(y) => report('connections', y)} />
        </PaneFrame>
      </Animated.View>
    </View>
  );
}

/**
 * Frames share the strip equally, so each is as wide as the window: three panes at 390 make 1170.
 * Those out of sight stay mounted and keep their scroll position, and `outOfReach` is told which
 * they are.
 */
const PaneFrame = ({ isShown, children }: { isShown: boolean; children: ReactNode }) => (
  <View role="tabpanel" style={styles.fill} {...outOfReach(!isShown)}>
    {children}
  </View>
);

function Chips({ panes, selected, onSelect }: { panes: Pane[]; selected: Pane; onSelect: (pane: Pane) => void }) {
  const theme = useTheme();
  const row = useRef<ScrollViewInstance>(null);
  // Brings the chips at either end fully into view, also when the set of panes changes. A chip in
  // the middle leaves the row as it is.
  useEffect(() => {
    if (selected === panes[0]) row.current?.scrollTo({ x: 0 });
    if (selected === 'connections') row.current?.scrollToEnd();
  }, [selected, panes]);
  return (
    <ScrollView
      ref={row}
      horizontal
      showsHorizontalScrollIndicator={false}
      style={styles.chipRow}
      contentContainerStyle={styles.chips}
    >
      {panes.map((pane) => (
        <PressableChip
          key={pane}
          text={t(titles[pane])}
          selected={pane === selected}
          onPress={() => onSelect(pane)}
          style={{ backgroundColor: pane === selected ? theme.accent : theme.border }}
          textStyle={{ color: pane === selected ? theme.white : theme.textPrimary }}
        />
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  // A browser scrolls what is merely hidden, to show whatever takes the focus.
  window: isWeb ? ({ overflow: 'clip' } as object) : { overflow: 'hidden' },
  panes: { flex: 1, flexDirection: 'row' },
  chipRow: { flexGrow: 0, flexShrink: 0 },
  chips: { paddingHorizontal: 16, paddingVertical: 8, gap: 8 },
});

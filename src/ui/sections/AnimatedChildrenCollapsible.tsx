import type { ReactElement, ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { Easing, FadeInUp, FadeOutUp, useAnimatedStyle, withTiming } from 'react-native-reanimated';
import { ASSET_ITEM_HEIGHT } from '../components/assetItemHeight';
import { useTheme } from '../theme/ThemeProvider';
import type { LimitConfig } from './limitConfig';
import { ShowMoreRow } from './ShowMoreRow';
import { useFolding } from './useFolding';

interface AnimatedChildrenCollapsibleProps<Item extends object> {
  collapsed: boolean;
  /** A record may have a `height`. */
  items: readonly Item[];
  renderItem: (item: Item, index: number) => ReactElement;
  /** Of records without a height. */
  itemHeight?: number;
  /** A line above the first row. */
  showDivider?: boolean;
  /** Drawn in place of that line. */
  divider?: ReactNode;
  dividerStyle?: StyleProp<ViewStyle>;
  /** Stands before the rows. */
  additionalFirstItem?: ReactNode;
  /** Of the list: `gap` is the space between rows. */
  style?: StyleProp<ViewStyle>;
  limitConfig?: LimitConfig;
}

/** Room below the rows, for the way to the full list. */
const END_HEIGHT = 52;

/** A list that slides open, its rows coming in one after another. */
export function AnimatedChildrenCollapsible<Item extends object>(props: AnimatedChildrenCollapsibleProps<Item>) {
  const { collapsed, items, renderItem, itemHeight = ASSET_ITEM_HEIGHT, limitConfig, style } = props;
  const { showDivider = true, divider, dividerStyle, additionalFirstItem } = props;
  const theme = useTheme();
  const progress = useFolding(collapsed, collapsed ? 0 : 1);

  const shown = limitConfig ? items.slice(0, limitConfig.maxItems) : items;
  const heightOf = (item: Item) => (item as { height?: number }).height ?? itemHeight;
  const gap = Number(StyleSheet.flatten(style)?.gap ?? 0);
  const openHeight = shown.reduce((sum, item) => sum + heightOf(item), 0) + gap * (shown.length - 1) + END_HEIGHT;
  const height = collapsed ? 0 : openHeight;
  const heightStyle = useAnimatedStyle(() => ({ height: withTiming(height, { duration: 250 }) }));

  const line = showDivider
    ? (divider ?? <View style={[styles.divider, { backgroundColor: theme.divider }, dividerStyle]} />)
    : null;
  return (
    <Animated.View style={[styles.box, heightStyle]}>
      <View style={style}>
        {!collapsed && additionalFirstItem ? (
          <Animated.View entering={comesIn(10)} exiting={goesOut(20)} style={{ height: itemHeight }}>
            {line}
            {additionalFirstItem}
          </Animated.View>
        ) : null}
        {(collapsed ? [] : shown).map((item, index) => (
          <Animated.View
            // biome-ignore lint/suspicious/noArrayIndexKey: the place fades, whichever row stands there
            key={`collapsible-item-${index}`}
            entering={comesIn(20 * index)}
            exiting={goesOut(20 * (items.length - index))}
            style={{ height: heightOf(item) }}
          >
            {index === 0 && !additionalFirstItem ? line : null}
            {renderItem(item, index)}
          </Animated.View>
        ))}
      </View>
      {limitConfig && items.length > shown.length ? (
        <ShowMoreRow progress={progress} fullList={limitConfig.fullList} />
      ) : null}
    </Animated.View>
  );
}

const comesIn = (delay: number) => FadeInUp.delay(delay).duration(100).easing(Easing.cubic);
const goesOut = (delay: number) => FadeOutUp.delay(delay).duration(100).easing(Easing.cubic);

const styles = StyleSheet.create({
  box: { overflow: 'hidden' },
  divider: { height: 1, marginHorizontal: 20 },
});

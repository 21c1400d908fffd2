import { memo, type ReactElement, type ReactNode, startTransition, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { SharedValue } from 'react-native-reanimated';
import { ASSET_ITEM_HEIGHT } from '../components/assetItemHeight';
import type { Theme } from '../theme/palettes';
import { CardItemWrapper } from './CardItemWrapper';
import { CardStack } from './CardStack';
import type { LimitConfig } from './limitConfig';
import { SectionTitle } from './SectionTitle';
import { ShowMoreRow } from './ShowMoreRow';
import { useFolding } from './useFolding';

interface CollapsibleCardsProps<Item extends object> {
  title: string;
  /** A record may have a `height`. */
  items: readonly Item[];
  /** Gives the row its key. From the fourth item on, `index` counts from 0 again. */
  renderItem: (item: Item, index: number) => ReactElement;
  /** Draws the card that stands for all, `ASSET_ITEM_HEIGHT` high. */
  renderFace?: () => ReactNode;
  /** Of records without a height. */
  itemHeight?: number;
  theme: Theme;
  initialCollapsed?: boolean;
  limitConfig?: LimitConfig;
  /** At the right end of the title. */
  action?: ReactNode;
  /** Unfolds as soon as it shows. */
  alwaysExpanded?: boolean;
  subtitleSection?: ReactNode;
}

function Cards<Item extends object>(props: CollapsibleCardsProps<Item>) {
  const { title, items, renderItem, theme, initialCollapsed = true, alwaysExpanded = false } = props;
  const { action, subtitleSection } = props;
  const [collapsed, setCollapsed] = useState(!alwaysExpanded && initialCollapsed);
  const progress = useFolding(collapsed, alwaysExpanded || initialCollapsed ? 0 : 1);

  // A folded section shows none of its rows: they come once everything else has been drawn.
  const [hasRows, setHasRows] = useState(!collapsed);
  useEffect(() => startTransition(() => setHasRows(true)), []);
  const toggle = () => {
    setHasRows(true);
    setCollapsed((isCollapsed) => !isCollapsed);
  };

  if (items.length < 3) {
    return (
      <View style={styles.plain}>
        <SectionTitle title={title} theme={theme} onPress={toggle} action={action} />
        {subtitleSection}
        <View style={styles.list}>{items.map(renderItem)}</View>
      </View>
    );
  }
  return (
    <View>
      {subtitleSection}
      <View style={styles.title}>
        <SectionTitle
          title={title}
          theme={theme}
          onPress={toggle}
          expanded={!collapsed}
          progress={alwaysExpanded ? undefined : progress}
          action={action}
        />
      </View>
      <Rows {...props} progress={progress} hasRows={hasRows} toggle={toggle} />
    </View>
  );
}

interface RowsProps<Item extends object> extends CollapsibleCardsProps<Item> {
  /** 0 folded, 1 unfolded. */
  progress: SharedValue<number>;
  hasRows: boolean;
  toggle: () => void;
}

/** All that `progress` moves. Nothing here is drawn anew for a section that folds. */
const Rows = memo(function Rows<Item extends object>(props: RowsProps<Item>) {
  const { title, items, renderItem, renderFace, itemHeight = ASSET_ITEM_HEIGHT, theme, limitConfig } = props;
  const { progress, hasRows, toggle } = props;
  const slot = (item: Item, index: number) => ({
    row: hasRows ? renderItem(item, index) : null,
    height: (item as { height?: number }).height ?? itemHeight,
  });
  const shown = limitConfig ? items.slice(0, limitConfig.maxItems) : items;
  return (
    <>
      <CardStack
        theme={theme}
        progress={progress}
        face={renderFace?.()}
        title={title}
        rows={[slot(shown[0]!, 0), slot(shown[1]!, 1), slot(shown[2]!, 2)]}
        onPress={toggle}
      />
      <View style={styles.tail}>
        {shown.slice(3).map((item, index) => {
          const { row, height } = slot(item, index);
          return (
            row && <CardItemWrapper key={row.key} progress={progress} item={row} index={index} itemHeight={height} />
          );
        })}
      </View>
      {hasRows && limitConfig && items.length > shown.length ? (
        <ShowMoreRow progress={progress} fullList={limitConfig.fullList} />
      ) : null}
    </>
  );
}) as <Item extends object>(props: RowsProps<Item>) => ReactNode;

/** A section of home. Three rows and more fold into a stack of cards. */
export const CollapsibleCards = memo(Cards) as typeof Cards;

const styles = StyleSheet.create({
  plain: { gap: 14 },
  list: { gap: 16, paddingHorizontal: 16 },
  title: { marginBottom: 8 },
  tail: { paddingHorizontal: 16, overflow: 'hidden' },
});

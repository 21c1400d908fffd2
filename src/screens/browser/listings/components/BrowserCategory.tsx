/*
 * Shows one group of listings: a heading, then columns of rows that scroll sideways and snap. The
 * group arrives already sorted, and is only cut into columns here. Each row passes its listing to
 * `onOpen`, marked as coming from a list. Column width and paddings depend on the same two
 * constants and have to change together.
 */
import { memo } from 'react';
import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { logos } from '@/core/money/logos';
import { ProductButton } from '@/ui/assets/ProductButton';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { columnsOf, type ListingGroup, listingKey } from '../data/arrangeListings';
import type { BrowserListing } from '../data/listings';
import type { OpenListing } from '../data/useOpenListing';
import { snappingItem, snappingList } from './snapping';

/**
 * Left edge of heading and columns alike, and the inset at which a browser snaps.
 */
const MARGIN = 16;
/** What a column leaves of the window: the margin, and a glimpse of the next column. */
const BESIDE_COLUMN = 42;

interface BrowserCategoryProps {
  category: ListingGroup;
  onOpen: OpenListing;
}

/** A group's title over its columns. */
export const BrowserCategory = memo(function BrowserCategory({ category, onOpen }: BrowserCategoryProps) {
  const theme = useTheme();
  // Also the snap interval. In a window of 390 a column is 348 wide, which leaves 26 of the next
  // one in sight after the margin of 16.
  const width = useWindowDimensions().width - BESIDE_COLUMN;
  // No column is ever empty, which the key taken from `column[0]!` relies on. A single column fits
  // the window, so scrolling is turned off for it.
  const columns = columnsOf(category);
  return (
    <View style={styles.group}>
      <View style={styles.heading}>
        <Text
          role="heading"
          aria-level={2}
          numberOfLines={2}
          style={[Typography.semiBold20_28, { color: theme.textPrimary }]}
        >
          {category.title}
        </Text>
        {category.description ? (
          <Text numberOfLines={3} style={[Typography.regular15_20, { color: theme.textSecondary }]}>
            {category.description}
          </Text>
        ) : null}
      </View>
      <ScrollView
        horizontal
        scrollEnabled={columns.length > 1}
        snapToInterval={width}
        decelerationRate="fast"
        overScrollMode="never"
        bounces={false}
        showsHorizontalScrollIndicator={false}
        style={snappingList(MARGIN)}
        contentContainerStyle={styles.columns}
      >
        {columns.map((column) => (
          <View key={listingKey(column[0]!)} style={[styles.column, { width }, snappingItem]}>
            {column.map((item) => (
              <BrowserListItem key={listingKey(item)} item={item} onOpen={onOpen} />
            ))}
          </View>
        ))}
      </ScrollView>
    </View>
  );
});

const BrowserListItem = memo(function BrowserListItem({ item, onOpen }: { item: BrowserListing; onOpen: OpenListing }) {
  // An entry marked `isNuvela` gets the bundled logo, and its own `image_url` is ignored. A
  // missing title becomes an empty name.
  return (
    <ProductButton
      name={item.title ?? ''}
      subtitle={item.description}
      image={item.isNuvela ? null : item.image_url}
      requireSource={item.isNuvela ? logos.Img_NuvelaAccounts : undefined}
      onPress={() => onOpen(item, 'list')}
      style={styles.row}
    />
  );
});

/**
 * The right padding lets the last column reach its snap point: with two columns in a window of 390
 * the content is 16 + 696 + 26 = 738 wide, so it scrolls by 348, exactly one column.
 */
const styles = StyleSheet.create({
  group: { gap: 8 },
  heading: { paddingHorizontal: MARGIN },
  columns: { paddingLeft: MARGIN, paddingRight: BESIDE_COLUMN - MARGIN },
  column: { gap: 4 },
  row: { height: 56, paddingVertical: 0, paddingLeft: 0, backgroundColor: 'transparent' },
});

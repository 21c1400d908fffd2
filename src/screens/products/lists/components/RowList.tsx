/*
 * Wraps FlashList in the spacing, scroll component and safe-area padding that full lists share;
 * the caller's props are spread last, so they win over these defaults.
 */
import { FlashList, type FlashListProps } from '@shopify/flash-list';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { renderStillScroll, StillWhileHidden } from '@/ui/components/StillWhileHidden';

/** The rows of a full list, 8 apart. Only those in sight are mounted. */
export function RowList<Item>(props: FlashListProps<Item>) {
  // Added to the padding below the last row: an inset of 34 leaves 50 under it.
  const { bottom } = useSafeAreaInsets();
  return (
    <StillWhileHidden>
      <FlashList
        renderScrollComponent={renderStillScroll}
        ItemSeparatorComponent={Gap}
        maintainVisibleContentPosition={{ disabled: true }}
        contentContainerStyle={{ padding: 16, paddingBottom: bottom + 16 }}
        {...props}
      />
    </StillWhileHidden>
  );
}

const Gap = () => <View style={styles.gap} />;

const styles = StyleSheet.create({ gap: { height: 8 } });

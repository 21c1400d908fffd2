/*
 * Draws one titled group of search results: a heading above a card with a row for each item, in
 * the order given. It holds no state, and a press on a row reports back through `onSelect`. An
 * empty list still draws the heading and an empty card, so hiding the group is up to the caller.
 */
import { StyleSheet, Text, View } from 'react-native';
import type { AddressSearchItem } from '@/navigation/params/settings';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { SectionCard } from '@/ui/transfer/SectionCard';
import { AddressSearchItemView } from './AddressSearchItemView';

interface AddressSearchSectionProps {
  title: string;
  /**
   * `type` and `searchable` together form the React key of a row, so two items must not share
   * both.
   */
  items: readonly AddressSearchItem[];
  onSelect: (item: AddressSearchItem) => void;
}

export function AddressSearchSection({ title, items, onSelect }: AddressSearchSectionProps) {
  const theme = useTheme();
  return (
    <View role="group" aria-label={title} style={styles.section}>
      <Text role="heading" aria-level={2} style={[Typography.semiBold17_24, { color: theme.textPrimary }]}>
        {title}
      </Text>
      <SectionCard style={styles.card}>
        {items.map((item) => (
          <AddressSearchItemView key={`${item.type} ${item.searchable}`} item={item} onPress={onSelect} />
        ))}
      </SectionCard>
    </View>
  );
}

const styles = StyleSheet.create({
  section: { marginTop: 24, gap: 8 },
  card: { paddingVertical: 10 },
});

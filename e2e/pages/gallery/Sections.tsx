/*
 * Shows collapsible card stacks with row heights that differ, with more rows than their limit, and
 * with just two rows and no face. A switch swaps the tall stack for the long one, while the short
 * stack stays. The rows are drawn by the same two render functions, which lean on Row for their
 * look.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ItemSwitch } from '@/ui/components/ItemSwitch';
import { Press } from '@/ui/components/Press';
import { CollapsibleCards } from '@/ui/sections/CollapsibleCards';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

interface Item {
  name: string;
  height?: number;
}

/**
 * Heights are matched by position, and a missing one stays undefined: items(11) gives eleven rows
 * without heights, which row later draws at 86.
 */
const items = (count: number, ...heights: number[]): Item[] =>
  Array.from({ length: count }, (_, index) => ({ name: `Row ${index + 1}`, height: heights[index] }));

/**
 * One more than the maxItems of 10, so the limit takes effect; tall does the same with 5 rows
 * against 4.
 */
const many = items(11);
const tall = items(5, 126, 126, 86, 126, 86);
const two = [{ name: 'One' }, { name: 'Other' }];

export function Sections() {
  const theme = useTheme();
  // The two stacks have different keys, so switching mounts a new one and no expanded state
  // carries over.
  const [isTall, setTall] = useState(false);
  return (
    <View style={styles.page}>
      <ItemSwitch title="Tall rows" value={isTall} onChange={setTall} />
      {isTall ? (
        <CollapsibleCards
          key="tall"
          title="Tall"
          items={tall}
          renderItem={row}
          renderFace={face}
          itemHeight={126}
          theme={theme}
          alwaysExpanded
          limitConfig={{ maxItems: 4, fullList: { type: 'nuvela-accounts' } }}
        />
      ) : (
        <CollapsibleCards
          key="many"
          title="Many"
          items={many}
          renderItem={row}
          renderFace={face}
          theme={theme}
          limitConfig={{ maxItems: 10, fullList: { type: 'jettons' } }}
        />
      )}
      <CollapsibleCards title="Two" items={two} renderItem={row} theme={theme} />
    </View>
  );
}

/**
 * The key is the name, so names must be unique within a stack.
 */
const row = ({ name, height = 86 }: Item) => <Row key={name} name={name} height={height} />;
const face = () => <Row name="Face" height={86} />;

function Row({ name, height }: { name: string; height: number }) {
  const theme = useTheme();
  return (
    <Press
      role="button"
      onPress={() => {}}
      style={[styles.row, { height, backgroundColor: theme.surfaceOnBg }]}
      testID={name}
    >
      <Text style={[Typography.semiBold17_24, { color: theme.textPrimary }]}>{name}</Text>
      <Text style={[Typography.regular17_24, { color: theme.textSecondary }]}>{height}</Text>
    </Press>
  );
}

const styles = StyleSheet.create({
  page: { marginHorizontal: -16, gap: 24 },
  row: { flexDirection: 'row', justifyContent: 'space-between', alignItems: 'center', padding: 20, borderRadius: 20 },
});

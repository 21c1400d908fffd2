/*
 * Shows a scrolling list of made-up rows under a line of text that tells which row was pressed
 * last. Hiding a row adds its name to a state array, and each render filters the names against it,
 * so the source array stays whole and the rows come back when the component mounts anew.
 * Refreshing is a timer that loads nothing and leaves hidden rows hidden.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { RefreshControl } from '@/ui/components/RefreshControl';
import { SwipeRow } from '@/ui/components/SwipeRow';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/**
 * Names run from Item 1 to Item 12 and must stay unique, since a name is the row's React key and
 * also what marks it as hidden.
 */
const names = Array.from({ length: 12 }, (_, index) => `Item ${index + 1}`);

/** What lists are made of: pull down to refresh, swipe a row to the left to hide it. */
export function Lists() {
  const theme = useTheme();
  const [refreshing, setRefreshing] = useState(false);
  const [hidden, setHidden] = useState<string[]>([]);
  const [note, setNote] = useState('Nothing pressed');
  // RefreshControl shows what it is told, so the flag has to be lowered here too, 1000 ms after
  // the pull.
  const refresh = () => {
    setRefreshing(true);
    setTimeout(() => setRefreshing(false), 1000);
  };
  const text = [Typography.semiBold17_24, { color: theme.textPrimary }];
  return (
    <>
      <Text style={text}>{note}</Text>
      <ScrollView
        style={styles.list}
        contentContainerStyle={styles.rows}
        refreshControl={<RefreshControl refreshing={refreshing} onRefresh={refresh} />}
        testID="list"
      >
        {names
          .filter((name) => !hidden.includes(name))
          .map((name) => (
            <SwipeRow
              key={name}
              role="button"
              onPress={() => setNote(`Pressed ${name}`)}
              icon={<Icon name="hide" size={36} color={theme.white} />}
              label={`Hide ${name}`}
              onAction={() => setHidden([...hidden, name])}
              style={styles.corners}
            >
              <View style={[styles.row, { backgroundColor: theme.surfaceOnBg }]}>
                <Text style={text}>{name}</Text>
              </View>
            </SwipeRow>
          ))}
      </ScrollView>
    </>
  );
}

const styles = StyleSheet.create({
  list: { height: 600 },
  rows: { gap: 16 },
  corners: { borderRadius: 20 },
  row: { height: 86, padding: 20, justifyContent: 'center' },
});

import type { ComponentRef, ReactElement, ReactNode } from 'react';
import { FlatList, ScrollView, type ScrollViewProps, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isIos } from '@/platform/os';

export type Scroller = ComponentRef<typeof ScrollView> | FlatList;

interface ConfirmationFrameProps {
  children: ReactNode;
  /** Below the groups, each with a key. However many there are, only those in sight are drawn. */
  cards?: readonly ReactElement[];
  /** The last of them is in sight. */
  onCardsEnd?: () => void;
  button?: ReactNode;
  /** For who follows how far it is read. */
  scroll?: Pick<ScrollViewProps, 'onLayout' | 'onScroll' | 'scrollEventThrottle'> & {
    ref: (view: Scroller | null) => void;
  };
}

/** Groups that scroll, over a button that stays. */
export function ConfirmationFrame({ children, cards, onCardsEnd, button, scroll }: ConfirmationFrameProps) {
  const { bottom } = useSafeAreaInsets();
  return (
    <View style={styles.fill}>
      {cards ? (
        <FlatList
          {...scroll}
          data={cards}
          renderItem={({ item }) => item}
          onEndReached={onCardsEnd}
          ListHeaderComponent={<View style={[styles.groups, styles.header]}>{children}</View>}
          ItemSeparatorComponent={Gap}
          style={styles.fill}
          contentContainerStyle={styles.list}
        />
      ) : (
        <ScrollView {...scroll} style={styles.fill} contentContainerStyle={[styles.groups, styles.list]}>
          {children}
        </ScrollView>
      )}
      {/* The sheet of iOS keeps its own distance. */}
      {button ? <View style={[styles.button, { paddingBottom: isIos ? 0 : bottom + 16 }]}>{button}</View> : null}
    </View>
  );
}

const Gap = () => <View style={styles.gap} />;

const styles = StyleSheet.create({
  fill: { flex: 1 },
  list: { padding: 16 },
  groups: { gap: 16 },
  header: { paddingBottom: 16 },
  gap: { height: 8 },
  button: { paddingHorizontal: 16, paddingTop: 8, gap: 12 },
});

/*
 * Draws the top three rows of a section so that they fold into a stack of cards and unfold into a
 * list. One shared `progress` drives each style here, so face, rows and veils move together
 * without a new render. The face and the first row share the front box, while the second and third
 * rows are cards that slide out from behind it. The component holds no state: a press on the face
 * is handed to `onPress`, and the owner then moves `progress`.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { ASSET_ITEM_HEIGHT } from '../components/assetItemHeight';
import { Press } from '../components/Press';
import type { Theme } from '../theme/palettes';
import { between, unseen } from './useFolding';

interface StackRow {
  /** Null while it isn't needed yet. */
  row: ReactNode;
  /**
   * Of the unfolded row. It is needed even while `row` is null, since the places below are worked
   * out from it.
   */
  height: number;
}

interface CardStackProps {
  theme: Theme;
  /** Of the section: 0 folded, 1 unfolded. */
  progress: SharedValue<number>;
  /** Named for screen readers by `title`. */
  face: ReactNode;
  title: string;
  /**
   * Exactly three, so a shorter section has to be drawn in some other way.
   */
  rows: readonly [first: StackRow, second: StackRow, third: StackRow];
  onPress: () => void;
}

/** The first three rows of a section. Folded, a face stands in front, and the second and third look out below it. */
export function CardStack({ theme, progress, face, title, rows, onPress }: CardStackProps) {
  const [first, second, third] = rows;
  // Face and first row cross-fade in the same box: at a quarter of the way the face has opacity
  // 0.75 and the row 0.25.
  const faceStyle = useAnimatedStyle(() => {
    const part = progress.get();
    return { opacity: 1 - part, ...unseen(part === 1) };
  });
  // The first row lies absolutely in a box that stays ASSET_ITEM_HEIGHT high, so its growth pushes
  // nothing down. The second card's unfolded margin makes up for that: a first row 20 higher than
  // the box gives 16 + 20 = 36.
  const firstStyle = useAnimatedStyle(() => {
    const part = progress.get();
    return {
      height: between(part, ASSET_ITEM_HEIGHT, first.height),
      opacity: part,
      ...unseen(part === 0),
    };
  });

  return (
    <View style={styles.stack}>
      <View style={styles.front}>
        <Animated.View style={faceStyle}>
          <Press role="button" label={title} expanded={false} onPress={onPress} style={styles.card}>
            {face}
          </Press>
        </Animated.View>
        {first.row && <Animated.View style={[styles.first, firstStyle]}>{first.row}</Animated.View>}
      </View>
      <PeekingCard
        theme={theme}
        veil={theme.cardStackSecond}
        progress={progress}
        row={second.row}
        folded={{ height: 76, inset: 26, marginTop: -66 }}
        unfolded={{ height: second.height, inset: 16, marginTop: 16 + first.height - ASSET_ITEM_HEIGHT }}
        zIndex={2}
      />
      <PeekingCard
        theme={theme}
        veil={theme.cardStackThird}
        progress={progress}
        row={third.row}
        folded={{ height: 66, inset: 36, marginTop: -58 }}
        unfolded={{ height: third.height, inset: 16, marginTop: 16 }}
        zIndex={1}
      />
    </View>
  );
}

interface Place {
  height: number;
  /** From either side of the list. */
  inset: number;
  /**
   * Negative when folded, which pulls the card up behind the one before. The second is 76 high
   * with -66, so 10 of it look out; the third is 66 high with -58, so 8 do.
   */
  marginTop: number;
}

interface PeekingCardProps {
  theme: Theme;
  /** Covers the row while the section is folded. */
  veil: string;
  progress: SharedValue<number>;
  row: ReactNode;
  folded: Place;
  unfolded: Place;
  zIndex: number;
}

/**
 * The card and its veil are drawn without a row too, so the folded stack looks complete before the
 * rows have come.
 */
function PeekingCard({ theme, veil, progress, row, folded, unfolded, zIndex }: PeekingCardProps) {
  const place = useAnimatedStyle(() => {
    const part = progress.get();
    const inset = between(part, folded.inset, unfolded.inset);
    return {
      height: between(part, folded.height, unfolded.height),
      marginLeft: inset,
      marginRight: inset,
      marginTop: between(part, folded.marginTop, unfolded.marginTop),
    };
  });
  const rowStyle = useAnimatedStyle(() => unseen(progress.get() === 0));
  // The veil lies over the row and would catch its touches even at opacity 0, so it lets them
  // through once the section is fully unfolded.
  const veilStyle = useAnimatedStyle(() => {
    const part = progress.get();
    return { opacity: 1 - part, pointerEvents: part === 1 ? 'none' : 'auto' };
  });
  return (
    <Animated.View
      style={[styles.card, { zIndex }, theme.style === 'dark' && [styles.raised, { backgroundColor: veil }], place]}
    >
      {row && <Animated.View style={rowStyle}>{row}</Animated.View>}
      <Animated.View style={[StyleSheet.absoluteFill, { backgroundColor: veil }, veilStyle]} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  stack: { zIndex: 99 },
  front: { zIndex: 3, height: ASSET_ITEM_HEIGHT, marginHorizontal: 16 },
  card: { borderRadius: 20, overflow: 'hidden' },
  first: { position: 'absolute', top: 0, left: 0, right: 0, borderRadius: 20, overflow: 'hidden' },
  raised: { boxShadow: '0 2px 4px rgba(0, 0, 0, 0.15)' },
});

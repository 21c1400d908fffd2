import { memo, type ReactNode } from 'react';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { ASSET_ITEM_HEIGHT } from '../components/assetItemHeight';
import { between, unseen } from './useFolding';

interface CardItemWrapperProps {
  /** Of the section: 0 folded, 1 unfolded. */
  progress: SharedValue<number>;
  /** The drawn row. */
  item: ReactNode;
  /** Its place among the rows after the third. */
  index: number;
  itemHeight?: number;
}

/** Pulls a row up behind the stack of cards, from where it slides into its place. */
export const CardItemWrapper = memo(function CardItemWrapper(props: CardItemWrapperProps) {
  const { progress, item, index, itemHeight = ASSET_ITEM_HEIGHT } = props;
  const style = useAnimatedStyle(() => {
    const part = progress.get();
    return {
      marginTop: between(part, -16 - itemHeight * (index + 2), 16),
      height: between(part, ASSET_ITEM_HEIGHT, itemHeight),
      ...unseen(part === 0),
    };
  });
  return <Animated.View style={[{ zIndex: 98 - index }, style]}>{item}</Animated.View>;
});

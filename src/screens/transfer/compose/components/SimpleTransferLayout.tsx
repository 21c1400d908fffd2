/*
 * Arranges the sections of the transfer screen in a scrolling list, with the footer below it so
 * that it doesn't scroll away. The list writes its scroll offset to a shared value, which the
 * section wrappers read to work out how far a selected section must move to reach the top.
 */
import { type ReactNode, useEffect } from 'react';
import { type ScrollViewInstance, StyleSheet } from 'react-native';
import Animated, { useAnimatedRef, useAnimatedScrollHandler, useSharedValue } from 'react-native-reanimated';
import { SettingsScreen } from '@/ui/components/SettingsScreen';
import { SelectedInput } from '../data/selectedInput';
import { SimpleTransferAnimatedWrapper } from './SimpleTransferAnimatedWrapper';

interface LayoutProps {
  headerComponent: ReactNode;
  addressComponent: ReactNode;
  amountComponent: ReactNode;
  commentComponent: ReactNode;
  feesComponent: ReactNode;
  footerComponent: ReactNode;
  selected: SelectedInput | null;
  setIsScrolling: (isScrolling: boolean) => void;
}

export function SimpleTransferLayout(props: LayoutProps) {
  const { headerComponent, addressComponent, amountComponent, commentComponent, feesComponent } = props;
  const { footerComponent, selected, setIsScrolling } = props;
  const list = useAnimatedRef<ScrollViewInstance>();
  const scrollOffsetSv = useSharedValue(0);
  // The wrappers subtract a section's own position from this offset. Scrolled by 120, a section
  // laid out at 200 gets a shift of 120 - 200 = -80, which brings it to the visible top.
  const onScroll = useAnimatedScrollHandler(({ contentOffset }) => scrollOffsetSv.set(contentOffset.y), []);

  const isAddress = selected === SelectedInput.ADDRESS;
  // The address section isn't shifted by its wrapper, so the list itself must scroll back to the
  // start to show it. It is also the one selected section that leaves scrolling enabled; for the
  // others the list stays where it is.
  useEffect(() => {
    if (isAddress) list.current?.scrollTo({ y: 0, animated: true });
  }, [isAddress, list]);

  // The fees wrapper gets these without a section, so it can't be on top and hides whenever any
  // section is selected.
  const shared = { selected, scrollOffsetSv };
  return (
    <SettingsScreen header={headerComponent}>
      <Animated.ScrollView
        ref={list}
        onScroll={onScroll}
        scrollEventThrottle={16}
        onScrollBeginDrag={() => setIsScrolling(true)}
        onScrollEndDrag={() => setIsScrolling(false)}
        scrollEnabled={selected === null || isAddress}
        nestedScrollEnabled
        keyboardShouldPersistTaps="handled"
        contentInsetAdjustmentBehavior="never"
        style={styles.list}
        contentContainerStyle={styles.content}
      >
        <SimpleTransferAnimatedWrapper {...shared} section={SelectedInput.ADDRESS} delay={0}>
          {addressComponent}
        </SimpleTransferAnimatedWrapper>
        <SimpleTransferAnimatedWrapper {...shared} section={SelectedInput.AMOUNT} delay={10}>
          {amountComponent}
        </SimpleTransferAnimatedWrapper>
        <SimpleTransferAnimatedWrapper {...shared} section={SelectedInput.COMMENT} delay={20}>
          {commentComponent}
        </SimpleTransferAnimatedWrapper>
        <SimpleTransferAnimatedWrapper {...shared} delay={30}>
          {feesComponent}
        </SimpleTransferAnimatedWrapper>
      </Animated.ScrollView>
      {footerComponent}
    </SettingsScreen>
  );
}

const styles = StyleSheet.create({
  list: { flex: 1, marginTop: 16 },
  content: { paddingHorizontal: 16, paddingBottom: 56, gap: 16 },
});

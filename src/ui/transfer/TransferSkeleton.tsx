/*
 * Fills the place of a confirmation with pulsing empty groups and a disabled button. It uses the
 * same frame as the real content, so the button stands at the bottom in both.
 */
import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { Easing, FadeIn, FadeOut, useSharedValue, withRepeat, withTiming } from 'react-native-reanimated';
import { t } from '@/i18n/t';
import { ASSET_ITEM_HEIGHT } from '../components/assetItemHeight';
import { ItemGroup } from '../components/ItemGroup';
import { RoundButton } from '../components/RoundButton';
import { usePulsatingStyle } from '../components/usePulsatingStyle';
import { LoadingNote } from '../feedback/WaitNote';
import { ConfirmationFrame } from './ConfirmationFrame';

/** Stands in a confirmation's place while it loads. */
export function TransferSkeleton() {
  const progress = useSharedValue(0);
  const pulse = usePulsatingStyle(progress);
  useEffect(() => {
    // Runs from 0 to 1 in 700 ms and back again, without end: -1 means no limit and `true`
    // reverses every second run.
    progress.set(withRepeat(withTiming(1, { duration: 700, easing: Easing.linear }), -1, true));
  }, [progress]);

  // Names both the progress bar and the button for screen readers.
  const loading = t('common.loading');
  const button = (
    <>
      <LoadingNote />
      {/* Its title is only heard. */}
      <RoundButton title={loading} display="secondary" disabled overrideDisabledDisplay loading />
    </>
  );
  // The heights serve as keys as well, so they must differ from one another.
  return (
    <Animated.View entering={FadeIn} exiting={FadeOut} style={styles.fill}>
      <ConfirmationFrame button={button}>
        <Animated.View role="progressbar" aria-label={loading} style={[styles.groups, pulse]}>
          {[208, 216, ASSET_ITEM_HEIGHT].map((height) => (
            <ItemGroup key={height} style={{ height }} />
          ))}
        </Animated.View>
      </ConfirmationFrame>
    </Animated.View>
  );
}

/**
 * `pointerEvents` lets touches through, also while the skeleton fades out over what replaces it.
 */
const styles = StyleSheet.create({
  fill: { flex: 1, pointerEvents: 'none' },
  groups: { gap: 16 },
});

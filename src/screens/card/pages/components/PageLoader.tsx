import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { MixpanelEvent } from '@/core/analytics/events';
import { trackEvent } from '@/core/analytics/mixpanel';
import { after } from '@/core/calls/after';
import { BackButton } from '@/ui/components/BackButton';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Cover } from './Cover';

const LONG_LOAD_MS = 10_000;
/** What the analytics know a long load by. */
const LONG_LOAD_REPORTED_MS = 12_000;

/** What a view hands to its loader. */
export interface LoaderState {
  loaded: boolean;
  onReload: () => void;
  /** Hears whether the loader offers a way out. The back key is one too for that time. */
  onWayOut: (isOffered: boolean) => void;
}

interface PageLoaderProps extends Omit<LoaderState, 'onReload'> {
  /** The page's kind, for the analytics. */
  type?: string;
  /** After this many milliseconds it offers a way out. */
  patience: number;
  /** Where the way out lies, and its colour. */
  closeStyle: StyleProp<ViewStyle>;
  children: (showClose: boolean) => ReactNode;
}

/** Covers a card page until that reports ready, and tells the analytics how long it took. */
export function PageLoader({ loaded, onWayOut, type, patience, closeStyle, children }: PageLoaderProps) {
  const theme = useTheme();
  const [showClose, setShowClose] = useState(false);
  useLoadingTimes(loaded, type);
  // Each wait counts by itself: a page that has crashed or failed may never come back.
  useEffect(() => {
    if (loaded) return;
    setShowClose(false);
    return after(patience, () => setShowClose(true));
  }, [loaded, patience]);
  const hasWayOut = showClose && !loaded;
  useEffect(() => onWayOut(hasWayOut), [onWayOut, hasWayOut]);

  return (
    <Cover isShown={!loaded} fadeIn={0} fadeOut={350} takesTouches>
      {children(showClose)}
      {hasWayOut ? <BackButton style={[styles.close, closeStyle]} iconTintColor={theme.iconNav} /> : null}
    </Cover>
  );
}

function useLoadingTimes(loaded: boolean, type: string | undefined): void {
  const [shownAt] = useState(() => Date.now());
  const hasLoaded = useRef(false);
  const reportLong = useEffectEvent(() => {
    if (!hasLoaded.current) trackEvent(MixpanelEvent.nuvelaLongLoadingTime, { type, duration: LONG_LOAD_REPORTED_MS });
  });
  const reportLoaded = useEffectEvent(() => {
    hasLoaded.current = true;
    trackEvent(MixpanelEvent.NuvelaLoadingTime, { type, duration: Date.now() - shownAt });
  });
  useEffect(() => after(LONG_LOAD_MS, () => reportLong()), []);
  useEffect(() => {
    if (loaded) reportLoaded();
  }, [loaded]);
}

const styles = StyleSheet.create({ close: { position: 'absolute', left: 16 } });

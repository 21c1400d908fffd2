import { useEffect, useRef, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useReducedMotion } from 'react-native-reanimated';
import { after } from '@/core/calls/after';
import { type LottieHandle, LottiePlayer } from '@/platform/LottiePlayer';
import { isIos } from '@/platform/os';
import type { LottieAnimation } from '../animations/LottieAnimation';

interface LottieAnimViewProps {
  source: LottieAnimation;
  /** Gives the size. */
  style?: StyleProp<ViewStyle>;
  autoPlay?: boolean;
  loop?: boolean;
  /** iOS can miss the autoplay while a screen comes in. This starts it 300 ms after the first layout, or so many. */
  autoPlayIos?: boolean | number;
  /** Counted as the document counts; its first frame when absent. */
  startFrame?: number;
  /** Called once, when a single run has ended or can't be shown. Not when the view goes before that. */
  onFinish?: () => void;
}

/** A moving picture. It stands still when less motion is asked for. Silent: what it shows is said beside it. */
export function LottieAnimView(props: LottieAnimViewProps) {
  return <Run key={props.source.nm} {...props} />;
}

function Run({
  source,
  style,
  autoPlay = false,
  loop = false,
  autoPlayIos,
  startFrame,
  onFinish,
}: LottieAnimViewProps) {
  const player = useRef<LottieHandle>(null);
  const isStill = useReducedMotion();
  const [hasEnded, setHasEnded] = useState(false);
  const [isLaidOut, setIsLaidOut] = useState(false);

  const delay = autoPlayIos === true ? 300 : autoPlayIos;
  const startsLate = isIos && !!delay;
  useEffect(() => {
    if (!delay || !isLaidOut || isStill || hasEnded) return;
    return after(delay, () => player.current?.play());
  }, [delay, isLaidOut, isStill, hasEnded]);

  const isFinished = !loop && (autoPlay || startsLate) && (hasEnded || isStill);
  const hasReported = useRef(false);
  useEffect(() => {
    if (!isFinished || hasReported.current) return;
    hasReported.current = true;
    onFinish?.();
  }, [isFinished, onFinish]);

  return (
    <View style={style} onLayout={startsLate ? () => setIsLaidOut(true) : undefined} aria-hidden>
      <LottiePlayer
        ref={player}
        source={source}
        autoPlay={autoPlay && !isStill}
        loop={loop}
        startFrame={startFrame ?? source.ip}
        onEnd={() => setHasEnded(true)}
      />
    </View>
  );
}

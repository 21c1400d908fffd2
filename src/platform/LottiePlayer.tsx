import LottieView, { type AnimationObject } from 'lottie-react-native';
import { type Ref, useEffect, useImperativeHandle, useRef } from 'react';
import { StyleSheet } from 'react-native';

export interface LottieHandle {
  /** Runs on from where it stands. */
  play(): void;
}

export interface LottiePlayerProps {
  source: AnimationObject;
  autoPlay: boolean;
  loop: boolean;
  /** Counted as the document counts. */
  startFrame: number;
  /** A run has reached its last frame, or the document can't be shown. */
  onEnd(): void;
  ref?: Ref<LottieHandle>;
}

/** Fills its container. The library turns the document into text whenever a property changes: keep them steady. */
export function LottiePlayer({ source, autoPlay, loop, startFrame, onEnd, ref }: LottiePlayerProps) {
  const view = useRef<LottieView>(null);
  useImperativeHandle(ref, () => ({ play: () => view.current?.play() }), []);

  // Android's own autoplay begins at the first frame, whatever the progress says.
  const isFromStart = startFrame === source.ip;
  useEffect(() => {
    if (autoPlay && !isFromStart) view.current?.play();
  }, [autoPlay, isFromStart]);

  return (
    <LottieView
      ref={view}
      source={source}
      autoPlay={autoPlay && isFromStart}
      loop={loop}
      progress={(startFrame - source.ip) / (source.op - source.ip)}
      onAnimationFinish={(isCancelled) => isCancelled || onEnd()}
      onAnimationFailure={onEnd}
      style={StyleSheet.absoluteFill}
    />
  );
}

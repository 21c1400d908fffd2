import { NavigationContext } from '@react-navigation/native';
import type { AnimationItem } from 'lottie-web';
import { use, useEffect, useEffectEvent, useRef } from 'react';
import type { LottiePlayerProps } from './LottiePlayer';

// Never the phones' package: its web side fetches a player from the internet.
const loadPlayer = () => import('lottie-web/build/player/lottie_light');

/** Fills its container, and draws no frame while it is out of sight. Only iOS needs the handle, so there is none. */
export function LottiePlayer({ source, autoPlay, loop, startFrame, onEnd }: LottiePlayerProps) {
  const box = useRef<HTMLDivElement>(null);
  const screen = use(NavigationContext);
  const end = useEffectEvent(onEnd);

  useEffect(() => {
    const container = box.current!;
    let animation: AnimationItem | undefined;
    let isOver = false;
    let isInView = false;

    const playOrPause = () => {
      // A tab that is behind keeps its place on the page, under the one in front.
      const isSeen = isInView && !document.hidden && (screen?.isFocused() ?? true);
      if (autoPlay && isSeen && !isOver) animation?.play();
      else animation?.pause();
    };
    const finish = () => {
      if (!isOver) end();
      isOver = true;
    };

    loadPlayer()
      .then(({ default: lottie }) => {
        if (isOver) return;
        // The player writes into its document, and again for each layer that shares a part of it.
        const animationData = JSON.parse(JSON.stringify(source));
        animation = lottie.loadAnimation({ container, animationData, loop, autoplay: false });
        animation.addEventListener('complete', finish);
        animation.goToAndStop(startFrame - source.ip, true);
        playOrPause();
      })
      .catch(finish);

    const observer = new IntersectionObserver((changes) => {
      isInView = changes.at(-1)!.isIntersecting;
      playOrPause();
    });
    observer.observe(container);
    document.addEventListener('visibilitychange', playOrPause);
    const stops = [screen?.addListener('focus', playOrPause), screen?.addListener('blur', playOrPause)];

    return () => {
      isOver = true;
      observer.disconnect();
      document.removeEventListener('visibilitychange', playOrPause);
      for (const stop of stops) stop?.();
      animation?.destroy();
    };
  }, [source, autoPlay, loop, startFrame, screen]);

  return <div ref={box} style={fill} />;
}

const fill = { position: 'absolute', inset: 0, display: 'flex' } as const;

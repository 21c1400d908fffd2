import { useState } from 'react';
import { useWindowDimensions } from 'react-native';
import { isAndroid } from '@/platform/os';

function valueOfRatio(ratio: string): number {
  const [long, short] = ratio.split(':');
  return Number(long) / Number(short);
}

/** The tallest of the camera's shapes that the window holds, and what it leaves free above and below. */
export function fitCamera(ratios: readonly string[], { width, height }: { width: number; height: number }) {
  const distance = (ratio: string) => height / width - valueOfRatio(ratio);
  const ratio = ratios.reduce(
    (best, next) => (distance(next) >= 0 && distance(next) < distance(best) ? next : best),
    ratios[0] ?? '4:3',
  );
  return { ratio, imagePadding: Math.floor((height - valueOfRatio(ratio) * width) / 2) };
}

/** Fits Android's camera to the screen. That of iOS fills it by itself. */
export function useCameraAspectRatio() {
  const window = useWindowDimensions();
  const [fit, setFit] = useState<ReturnType<typeof fitCamera>>();
  const prepareRatio = (ratios: readonly string[]) => {
    if (isAndroid) setFit(fitCamera(ratios, window));
  };
  return { ratio: fit?.ratio, imagePadding: fit?.imagePadding ?? 0, ready: fit !== undefined, prepareRatio };
}

import { type HostInstance, PixelRatio } from 'react-native';
import { captureRef } from 'react-native-view-shot';
import { isIos, isWeb } from './os';

/** Gives the address of a PNG file, `height` pixels high. In a browser the library loads its painter at first use. */
export async function pictureOfView(view: HostInstance, height: number): Promise<string> {
  const box = view.getBoundingClientRect();
  // The library resizes only when it gets both sides, which on iOS it takes for points.
  const scale = isIos ? PixelRatio.get() : 1;
  return captureRef(view, {
    width: Math.round((height * box.width) / box.height) / scale,
    height: height / scale,
    format: 'png',
    quality: 1,
    result: isWeb ? 'data-uri' : 'tmpfile',
  });
}

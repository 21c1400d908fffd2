import { type HostInstance, PixelRatio } from 'react-native';
import { captureRef } from 'react-native-view-shot';
import { isIos } from './os';

/** Gives the address of a PNG picture, `height` pixels high. In a browser the library loads its painter at first use. */
export async function pictureOfView(view: HostInstance, height: number): Promise<string> {
  const box = view.getBoundingClientRect();
  // The library resizes only when it gets both sides, which on iOS it takes for points.
  const scale = isIos ? PixelRatio.get() : 1;
  return captureRef(view, {
    width: Math.round((height * box.width) / box.height) / scale,
    height: height / scale,
    format: 'png',
    quality: 1,
    // Android may put a file where it can't be shared from.
    result: isIos ? 'tmpfile' : 'data-uri',
  });
}

/*
 * Finds a picture's colours by shrinking it to a small square and counting its pixels: the main
 * one is the average of the commonest shade, the second that of all opaque pixels.
 */
import type { ImageColors } from './imageColors';

const SIDE = 24;

/** A browser reads only the pictures that their hosts open to all origins. */
export async function getImageColors(url: string, fallback: string): Promise<ImageColors> {
  const image = Object.assign(new Image(), { crossOrigin: 'anonymous', src: url });
  await image.decode();
  const canvas = new OffscreenCanvas(SIDE, SIDE).getContext('2d')!;
  canvas.drawImage(image, 0, 0, SIDE, SIDE);
  const { data } = canvas.getImageData(0, 0, SIDE, SIDE);

  const pixels = Array.from({ length: SIDE * SIDE }, (_, index) => data.subarray(4 * index, 4 * index + 4));
  const opaque = pixels.filter((pixel) => pixel[3]! > 127);
  if (opaque.length === 0) return { main: fallback, second: fallback };
  // Three bits of each channel, alpha too, name a shade: 200 and 210 both give 6, but 224 gives 7.
  const shades = [...Map.groupBy(opaque, (pixel) => pixel.map((part) => part >> 5).join()).values()];
  // On a tie the shade met first stays, counting from the top left.
  const commonest = shades.reduce((most, shade) => (shade.length > most.length ? shade : most));
  return { main: averageOf(commonest), second: averageOf(opaque) };
}

function averageOf(pixels: Uint8ClampedArray[]): string {
  const mean = (part: number) => Math.round(pixels.reduce((sum, pixel) => sum + pixel[part]!, 0) / pixels.length);
  // The padding keeps two digits a channel: 10 becomes "0a".
  return `#${[0, 1, 2].map((part) => mean(part).toString(16).padStart(2, '0')).join('')}`;
}

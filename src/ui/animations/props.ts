import { paint } from '../drawings/shapes';
import { sparkle } from '../drawings/things';
import type { Layer } from './kit/document';
import { follow, keys, type Moving, type Point } from './kit/keyframes';
import type { Colour, Item } from './kit/shapeItems';

/** A drop with its point up. `length` is the point's. */
export const tear = (length: Moving<number> = 34): Item[] => [
  {
    d: follow(length, (y) => `M0 ${-y}C6 ${-y / 2} 19-12 19 3C19 28-19 28-19 3C-19-12-6 ${-y / 2} 0 ${-y}z`),
    fill: paint.sky,
  },
  { d: 'M-9 2Q-9 10-3 12', stroke: paint.white, width: 5, opacity: 0.9 },
];

/** A spark that grows from a dot and is gone again. */
export const twinkle = (
  at: Point,
  [first, full, last]: readonly [number, number, number],
  size = 2.4,
  fill: Colour = paint.yellow,
): Layer => ({
  name: `spark at ${at}, frame ${full}`,
  frames: [first - 1, last + 1],
  at,
  turn: keys({ [first]: -30, [last]: 30 }, 'even'),
  scale: keys({ [first]: 0, [full]: size, [last]: 0 }),
  items: sparkle(fill),
});

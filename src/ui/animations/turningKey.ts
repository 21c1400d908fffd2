/*
 * Builds a Lottie document in which a key flies to a lock, opens and shuts it, and leaves. The
 * key's path is split over a chain of parents: the carrier brings place, tilt and size, two more
 * layers move it along the tilted axis, and the last one spins it. Lock and carrier both hang on
 * `jolt`, so a knock shakes them as one. Key, rays and shackle keep step by frame numbers alone.
 */
import { circle, oval, paint } from '../drawings/shapes';
import { key } from '../drawings/things';
import { lottieDocument } from './kit/document';
import { follow, keys } from './kit/keyframes';
import type { Item } from './kit/shapeItems';

/** How wide the key looks as it turns in the lock. */
const breadth = keys({ 60: 1, 70: 0.62, 110: 0.62, 120: 1 });
/**
 * Lends its stroke only: `d` is replaced below, so it has to come after the spread.
 */
const [shaft] = key;

/**
 * Only the horizontal measures are multiplied by `x`. At 0.62 the 44 across becomes 27.28 while
 * the height stays 44, and the strokes keep their thickness.
 */
const keyItems: Item[] = [
  {
    ...shaft!,
    d: follow(breadth, (x) => `M0 6v74M0 50h${24 * x}M0 74h${18 * x}`),
  },
  { d: follow(breadth, (x) => oval(0, -34, 44 * x, 44)), fill: paint.yellow },
  { d: follow(breadth, (x) => `M0-78C${58.5 * x}-76 ${58.5 * x} 8 0 10z`), fill: paint.amber },
  { d: follow(breadth, (x) => oval(0, -42, 16 * x, 16)), fill: paint.white },
];

/**
 * The start of the trim follows its end: the ray grows outwards from 66, its root begins to vanish
 * at 74, and at 82 both are 1 and nothing is left.
 */
const rays = [-70, -35, 0, 35, 70].map(
  (turn): Item => ({
    d: 'M0-104V-146',
    turn,
    stroke: paint.yellow,
    width: keys({ 66: 0, 72: 17, 82: 0 }),
    trim: [keys({ 74: 0, 82: 1 }), keys({ 66: 0, 77.5: 1 }, 'brake')],
  }),
);

/**
 * Has the same commands and number of points as `OPEN`, so that one can morph into the other.
 */
const SHUT = 'M-38-30V-64C-38-114 38-114 38-64V-30';
/**
 * The left leg still ends at -30, inside the body. The right one ends at -82, clear of it.
 */
const OPEN = 'M-38-30V-86C-38-134 38-134 38-86V-82';
/**
 * Where the lock rests from frame 35 to 130. The rays use it too, so they burst from there.
 */
const LOCK = [190, 204] as const;

/** A key that swings round, goes into its lock, turns, and comes out again. */
export const turningKey = lottieDocument({
  name: 'key',
  layers: [
    { name: 'jolt', at: keys({ 64: [0, 0], 66: [4, 2], 69: [0, 0], 112: [0, 0], 114: [4, 2], 117: [0, 0] }) },
    { name: 'rays', frames: [66, 82], at: LOCK, turn: -49.844, scale: 1.15, items: rays },
    {
      name: 'lock',
      parent: 'jolt',
      at: keys({ 0: [134, 280], 35: LOCK, 130: LOCK, 169: [134, 280] }),
      scale: keys({ 0: 1.1, 35: 1.2, 62: 1.2, 68: 1.3, 78: 1.2, 130: 1.2, 169: 1.1 }),
      items: [
        {
          d: keys({ 66: SHUT, 74: OPEN, 110: OPEN, 118: SHUT }, { 66: 'overshoot' }),
          stroke: paint.grey,
          width: 24,
        },
        { d: 'M-46-24H46V46H-46z', fill: 'accent', stroke: 'accent', width: 56 },
        { d: circle(0, 0, 17), fill: paint.ink },
        { d: 'M0 0V38', stroke: paint.ink, width: 16 },
      ],
      rim: 'shared',
    },
    {
      name: 'carrier',
      parent: 'jolt',
      turn: keys({ 0: 0, 48: -45, 120: -45, 123: -45, 180: 0 }),
      at: keys({ 0: [366, 160], 35: [174, 188], 120: [174, 188], 130: [166, 188], 169: [366, 160] }),
      scale: keys({ 0: 1, 40: 0.75, 120: 0.75, 130: 0.75, 150: 1 }),
    },
    { name: 'slide', parent: 'carrier', at: keys({ 0: [0, 96], 40: [0, 10], 126: [0, 10], 150: [0, 96] }) },
    {
      name: 'thrust',
      parent: 'slide',
      at: follow(keys({ 0: 0, 10: -20, 40: 310, 60: 200, 120: 200, 130: 300, 150: -20, 160: 0 }), (y) => [0, y]),
    },
    {
      name: 'key',
      parent: 'thrust',
      turn: keys({ 0: 0, 9: -14, 40: 180, 126: 180, 154: -14, 167: 0 }),
      items: [{ items: keyItems, scale: 2.1 }],
      rim: 'own',
    },
  ],
});

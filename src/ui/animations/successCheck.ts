/*
 * Builds a Lottie document for a check on a button that sinks twice. The layers hang on one
 * another by `parent`, so the base takes face and check along as it shrinks, and each of those
 * adds its own scale. Nothing but frame numbers ties colour, glow and scales together, so a shift
 * in one has to be made in the others.
 */
import { box, paint } from '../drawings/shapes';
import { check } from '../drawings/things';
import { lottieDocument } from './kit/document';
import { keys } from './kit/keyframes';
import type { Item } from './kit/shapeItems';

/**
 * Takes the last shape of the drawing. An empty `check` would throw here, as the module loads.
 */
const { d, width = 0 } = check.at(-1)!;

/**
 * Six faint strokes of different widths overlap, densest in the middle. Dividing by 3.4 undoes the
 * scale of the group that holds them: 60 becomes about 17.6, and 60 again when drawn.
 */
const glow = [60, 50, 40, 30, 20, 10].map(
  (wider): Item => ({
    d,
    stroke: paint.white,
    width: keys({ 109: width, 118: width + wider / 3.4, 180: width }),
    opacity: 0.1,
  }),
);

/**
 * The changes at 10, 40, 85 and 115 fall on frames at which the face changes its size.
 */
const colour = keys(
  { 0: paint.white, 10: paint.mint, 40: '#C9F5E6', 85: paint.mint, 115: paint.white },
  { 0: 'hold', 10: 'hold', 85: 'hold' },
);

/** A button that is pressed twice. Its check springs back each time, and at last it glows. */
export const successCheck = lottieDocument({
  name: 'success check',
  layers: [
    {
      name: 'base',
      at: [256, 256],
      scale: keys(
        { 0: 1, 10: 0.95, 20: 0.9, 61: 1, 75: 1, 85: 0.95, 95: 0.9, 136: 1 },
        { 0: 'fall', 10: 'brake', 75: 'fall', 85: 'brake' },
      ),
      items: [{ d: box(-214, -214, 428, 428, 130), fill: paint.pine }],
      rim: 'shared',
    },
    {
      name: 'face',
      parent: 'base',
      scale: keys({ 0: 1, 10: 0.93, 40: 1, 75: 1, 85: 0.93, 115: 1 }, 'hold'),
      items: [
        { d: box(-195, -200, 390, 380, 114), fill: paint.green },
        { d: 'M-158-84Q-156-160-80-164', stroke: paint.white, width: 16, opacity: 0.35 },
      ],
    },
    {
      name: 'check',
      parent: 'face',
      at: [0, -8],
      scale: keys({
        ...{ 0: 1, 38: 0.95, 40: 1, 42: 1.244, 50: 0.943, 58: 1.013, 70: 1 },
        ...{ 86: 1, 112: 0.95, 116: 1.163, 118: 1.256, 126: 0.946, 132: 1.012, 150: 1 },
      }),
      items: [
        { scale: 3.4, items: [{ d, stroke: paint.pine, width, at: [0, 4] }, { d, stroke: colour, width }, ...glow] },
      ],
    },
  ],
});

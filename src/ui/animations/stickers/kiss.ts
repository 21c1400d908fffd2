/*
 * Plays a blown kiss: the owl crouches, winks, flings out its right wing and sends off two hearts.
 * The release lies around frames 30 to 44, where body, tuft, lips and wing swing over together,
 * and the large heart starts at 38 to match. The pursed lips are a layer of their own on the
 * mouth, whose own shape is shrunk to a width of 2.
 */
import { paint } from '../../drawings/shapes';
import { character } from '../character';
import { type Layer, lottieDocument } from '../kit/document';
import { keys, type Point } from '../kit/keyframes';
import type { Colour, Item } from '../kit/shapeItems';
import { twinkle } from '../props';

/**
 * The outline has the colour of the fill, which thickens the heart and rounds its corners.
 */
const heart = (fill: Colour): Item[] => [
  { d: 'M0-18C10-44 46-36 44-6C42 14 16 30 0 42C-16 30-42 14-44-6C-46-36-10-44 0-18z', fill, stroke: fill, width: 6 },
  { d: 'M-31-8Q-31-20-21-21', stroke: paint.white, width: 7, opacity: 0.6 },
];

/**
 * The keys count from first, so a heart can be retimed by one number. Scale is 0 at both ends of
 * its 68 frames, which hides its coming and going. The large heart runs from 38 to 106 and the
 * small one from 50 to 118, both within the loop of 132.
 */
const blown = (name: string, first: number, goal: Point, size: number, fill: Colour): Layer => ({
  name,
  frames: [first, first + 68],
  at: keys({ [first]: [270, 350], [first + 68]: goal }, 'brake', { [first]: [40, 40] }),
  turn: keys({ [first]: -20, [first + 26]: 18, [first + 48]: -4, [first + 68]: 12 }),
  scale: keys({
    [first]: 0,
    [first + 20]: size,
    [first + 34]: size * 0.9,
    [first + 52]: size * 1.08,
    [first + 68]: 0,
  }),
  items: heart(fill),
  rim: 'own',
});

/**
 * Places are then relative to the stand, which is why the heights of these twinkles are negative.
 */
const onOwl = (layer: Layer): Layer => ({ ...layer, parent: 'stand' });

/**
 * The wink comes from the right eye staying shut until 96, while the general key opens again from
 * 44. The split twinkle uses frames 124, 132, 140 and the same less 132, the loop length; a new
 * length means shifting the second set.
 */
export const kiss = lottieDocument({
  name: 'kiss',
  frames: [0, 132],
  layers: [
    ...character({
      stand: { at: [224, 476], scale: 0.96 },
      body: {
        turn: keys({ 0: 0, 15: -7, 30: -7, 40: 7, 52: 4, 93: 4, 106: -2, 117: 1, 132: 0 }),
        scale: keys({ 0: 1, 15: [1.04, 0.94], 30: [1.05, 0.92], 40: [0.96, 1.06], 52: 1 }),
      },
      facing: keys({ 30: 0, 40: 0.12, 93: 0.12, 117: 0 }),
      eyes: { open: keys({ 4: 1, 15: 0, 44: 0, 56: 1 }), pupil: 1.15, look: [4, 0] },
      rightEye: { open: keys({ 4: 1, 15: 0, 96: 0, 108: 1 }), shut: 'happy' },
      mouth: [2, 0, 0],
      tuft: {
        turn: keys({ 0: 0, 15: -24, 30: -24, 40: 22, 56: 1, 93: 1, 106: 14, 117: -8, 132: 0 }),
        scale: keys({ 40: 1, 52: [1.1, 0.7], 56: 1, 93: 1, 106: [1.05, 0.8], 117: 1 }),
      },
      leftWing: { lift: keys({ 0: -20, 15: -44, 93: -44, 117: -20 }) },
      rightWing: {
        lift: keys({ 0: -20, 15: -86, 30: -86, 44: 84, 56: 66, 93: 66, 117: -20 }, { 30: 'strong' }),
        shift: keys({ 0: [0, 0], 15: [4, 44], 30: [4, 44], 44: [-14, 24], 93: [-14, 24], 117: [0, 0] }),
        curl: keys({ 30: 0, 38: 24, 50: -18, 93: -18, 117: 0 }),
      },
    }),
    {
      name: 'pursed lips',
      parent: 'mouth',
      at: [0, 12],
      scale: keys({ 0: 1, 15: 0.8, 30: 0.7, 40: 1.4, 52: 1.1, 93: 1.1, 106: 1 }),
      items: [
        { d: 'M-30 0Q-16-26 0-13Q16-26 30 0Q18 24 0 24Q-18 24-30 0z', fill: paint.red, stroke: paint.red, width: 6 },
        { d: 'M-15 1Q0 5 15 1', stroke: paint.ink, width: 6, opacity: 0.6 },
      ],
    },
    {
      name: 'heart that stays',
      at: [74, 108],
      turn: -18,
      scale: keys({ 30: 0.8, 40: 1, 52: 0.8, 62: 0.95, 76: 0.8 }),
      items: heart(paint.pink),
      rim: 'own',
    },
    blown('small heart', 50, [456, 240], 0.7, paint.pink),
    blown('large heart', 38, [400, 112], 1.4, paint.red),
    ...[
      twinkle([176, -340], [0, 8, 16]),
      twinkle([216, -270], [104, 116, 128], 3.4),
      // These two are one twinkle across the end of the loop.
      twinkle([110, -392], [124, 132, 140]),
      twinkle([110, -392], [-8, 0, 8]),
    ].map(onOwl),
  ],
});

/*
 * Plays a waiting owl that turns to watch a spinner. The facing track drives both the owl's turn
 * and the sideways slide of the spinner, so they move as one. The spokes are built once from the
 * table of gaps.
 */
import { circle, paint } from '../../drawings/shapes';
import { character } from '../character';
import { lottieDocument } from '../kit/document';
import { follow, keys } from '../kit/keyframes';
import type { Item } from '../kit/shapeItems';

/**
 * Length of the loop, also used to carry spoke fades across its seam.
 */
const END = 137;
const facing = keys({ 0: 1, 15: 0, 75: 0, 93: 1 });

/** The two frames in which each spoke is out, clockwise from the top. */
const gaps = [
  [64, 132],
  [4, 72],
  [11, 80],
  [18, 87],
  [25, 94],
  [32, 101],
  [39, 108],
  [46, 115],
] as const;

const spokes = gaps.map(([first, second], index): Item => {
  // The outer two entries repeat the gaps of the neighbouring rounds. The top spoke, out at 132,
  // is still fading back in when the loop restarts; its copy at 132 - 137 = -5 gives frame 0 the
  // same opacity as frame 137.
  const fades = [second - END, first, second, first + END].flatMap((out) => [
    [out - 3, 1],
    [out - 1, 1],
    [out, 0],
    [out + 3, 0],
  ]);
  // Eight spokes at 45 degrees fill the circle, so the number of gaps and this angle belong
  // together.
  return {
    d: 'M0-24V-43',
    stroke: paint.white,
    width: 12,
    turn: index * 45,
    opacity: keys<number>(Object.fromEntries(fades), 'even'),
  };
});

export const loading = lottieDocument({
  name: 'loading',
  frames: [0, END],
  layers: [
    ...character({
      stand: { at: [262, 482], scale: 1.06 },
      body: { scale: keys({ 0: 1, 8: [0.98, 1.02], 19: [1.03, 0.97], 32: 1, 75: 1, 84: [1.02, 0.98], 97: 1 }) },
      facing,
      face: { at: [0, 16] },
      eyes: { shut: 'flat', open: keys({ 39: 1, 44: 0, 49: 1 }), lid: 0.34, pupil: 0.66, look: [-7, 8] },
      rightEye: { look: [9, 8] },
      mouth: [12, -2, 12],
      tuft: { at: [0, -22], turn: keys({ 0: -30, 12: 16, 24: -6, 34: 0, 75: 0, 90: -44, 102: -24, 112: -30 }) },
      rightWing: { isBehind: true, shift: [10, 0] },
      leftWing: { shift: [6, 0] },
    }),
    {
      name: 'spinner',
      at: follow(facing, (to) => [262 + to * 76, 178]),
      items: [{ d: circle(0, 0, 62), fill: 'accent' }, ...spokes],
      rim: 'shared',
    },
  ],
});

/*
 * Plays an approving nod with a raised thumb. One track, nod, runs between 0 and 1, and body,
 * face, tuft, tail and both wings derive their own ranges from it through follow, so they stay in
 * step. Eyes, mouth and thumb have separate keys timed to the same nods.
 */
import { paint } from '../../drawings/shapes';
import { character } from '../character';
import { lottieDocument } from '../kit/document';
import { follow, keys } from '../kit/keyframes';
import { twinkle } from '../props';
import { thumbsUp } from './thumbsUp';

/** 1 with the head tipped back. */
const nod = keys(
  { 5: 0, 21: 1, 29: 1, 40: 0, 46: 1, 57: 0, 62: 1, 73: 0, 82: 1, 92: 1, 106: 0, 123: 1, 142: 0 },
  { 29: 'even', 40: 'even', 46: 'even', 57: 'even', 62: 'even', 73: 'even' },
);

/**
 * The far shoulder draws nothing itself: it hangs on the body and carries the far wing and the
 * thumb, which stand in for the left wing passed as null. Its turn is back * 8 - 4, so it swings
 * from -4 to 4 degrees. Nod is 0 at both frame 5 and frame 142, which lets the loop from 5 to 151
 * close.
 */
export const good = lottieDocument({
  name: 'good',
  frames: [5, 151],
  layers: [
    { name: 'far shoulder', parent: 'body', at: [-120, -80], turn: follow(nod, (back) => back * 8 - 4) },
    {
      name: 'far wing',
      parent: 'far shoulder',
      items: [{ d: 'M20 0Q-50 26-104 6', stroke: paint.rust, width: 54 }],
      rim: 'shared',
    },
    {
      name: 'thumb',
      parent: 'far shoulder',
      at: [-134, -12],
      scale: keys({ 5: 1.05, 21: 1.2, 92: 1.2, 106: 1.05, 123: 1.18, 142: 1.05 }, { 5: 'overshoot' }),
      items: thumbsUp,
      rim: 'shared',
    },
    ...character({
      stand: { at: [308, 450], scale: 0.84 },
      body: { turn: follow(nod, (back) => back * 4), scale: follow(nod, (back) => [1 - back * 0.02, 1 + back * 0.04]) },
      facing: -1,
      face: { turn: follow(nod, (back) => back * 8), at: follow(nod, (back) => [0, back * -6]) },
      eyes: { shut: 'happy', open: keys({ 5: 1, 21: 0, 92: 0, 106: 1.16, 123: 1 }), look: [-8, 0] },
      mouth: keys({
        5: [34, 12, 20],
        21: [38, 14, 32],
        92: [38, 14, 32],
        98: [26, 10, 16],
        108: [26, 10, 16],
        124: [34, 12, 20],
      }),
      tuft: { turn: follow(nod, (back) => back * 14 - 10) },
      tail: follow(nod, (back) => back * -26),
      leftWing: null,
      rightWing: { lift: follow(nod, (back) => 22 + back * 14) },
    }),
    twinkle([66, 168], [12, 26, 48], 3),
    twinkle([150, 112], [44, 62, 84], 2.2, paint.mint),
    twinkle([52, 214], [72, 86, 104], 2, paint.pink),
    twinkle([104, 150], [108, 124, 146], 3),
  ],
});

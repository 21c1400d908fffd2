/*
 * Plays a fuming character with clenched wings, steam at both sides and a throbbing anger mark.
 * Two tracks drive it: throb, a quick pulse, and rocking, a slow sway. The anger mark follows
 * both.
 */
import { circle, paint } from '../../drawings/shapes';
import { character, type Wing } from '../character';
import { type Layer, lottieDocument } from '../kit/document';
import { every, follow, inTurn, keys, repeated } from '../kit/keyframes';

/**
 * Each peak is 1 and the frame 4 before it is 0, so the pulse snaps up in 4 frames and sinks over
 * the next 7. The added 179 ends it on 0.
 */
const throb = inTurn([...every(11, 10, 175).flatMap((peak) => [peak - 4, peak]), 179], [0, 1], 'even');
const rocking = keys({ 0: 0, 30: 9, 67: -6, 97: 5, 127: -6, 143: 0 });

const fist: Wing = { lift: follow(throb, (beat) => 24 + beat * 8), curl: 18 };

/**
 * Each puff ends at scale 0 on its frame 59 and the next starts at 0 on 60, which hides the jump
 * back to the starting place.
 */
const steam = (side: number): Layer => ({
  name: side < 0 ? 'left steam' : 'right steam',
  parent: 'body',
  at: repeated([0, 60, 120], keys({ 0: [side * 150, -236], 59: [side * 206, -286] }, 'brake')),
  scale: repeated([0, 60, 120], keys({ 0: 0, 14: 1, 42: 1.1, 59: 0 })),
  items: [{ d: circle(0, -10, 22) + circle(side * 16, 8, 18) + circle(side * -16, 12, 16), fill: paint.mist }],
  rim: 'shared',
});

export const mad = lottieDocument({
  name: 'mad',
  layers: [
    steam(-1),
    steam(1),
    ...character({
      stand: { at: [256, 472], scale: 0.88, turn: follow(rocking, (turn) => turn / 3) },
      body: { scale: follow(throb, (beat) => [1.03 + beat * 0.015, 0.98 - beat * 0.015]) },
      face: { at: follow(rocking, (turn) => [turn, 8]) },
      plumage: keys({ 0: paint.orange, 30: paint.red, 143: paint.red, 179: paint.orange }),
      eyes: { lid: 0.36, pupil: 0.62, look: [0, 10], brow: [-22, 26] },
      mouth: follow(throb, (beat) => [50 + beat * 3, -14, 32]),
      showsTeeth: true,
      tuft: { turn: follow(throb, (beat) => beat * 10 - 22) },
      leftWing: fist,
      rightWing: fist,
    }),
    {
      name: 'anger mark',
      parent: 'body',
      at: follow(rocking, (turn) => [112 + turn * 2, -376 + turn]),
      turn: follow(rocking, (turn) => 14 + turn),
      items: [0, 90, 180, 270].map((turn) => ({
        d: follow(throb, (beat) => {
          // Both distances grow with the beat: near from 15 to 22, far from 44 to 57.
          const [near, far] = [15 + beat * 7, 44 + beat * 13];
          // Each beat gives the same commands with other numbers, as in M15 -44Q15 -15 44 -15 at
          // rest, so the outline can morph between keys.
          return `M${near} ${-far}Q${near} ${-near} ${far} ${-near}`;
        }),
        stroke: paint.red,
        width: 16,
        turn,
      })),
      rim: 'own',
    },
  ],
});

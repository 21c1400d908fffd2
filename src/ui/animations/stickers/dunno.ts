/*
 * Plays a shrug: the wings go up while the head rises and looks aside, then the head sinks, the
 * mouth widens and a second question mark pops up. The wings share one set of keyframes. Tracks
 * that move end on the value they began with, so the loop closes without a jump.
 */
import { paint } from '../../drawings/shapes';
import { character, type Wing } from '../character';
import { lottieDocument } from '../kit/document';
import { keys } from '../kit/keyframes';
import { letter } from './lettering';

/**
 * The lift climbs from 16 to 124, dips to 104 at frame 118 as the head sinks, and is back at 16 by
 * frame 174. Both wings use this object, so a change here moves both.
 */
const shrug: Wing = {
  lift: keys({ 0: 16, 62: 112, 85: 124, 97: 124, 118: 104, 134: 114, 154: 114, 174: 16 }, { 0: 'strong' }),
  shift: keys({ 0: [0, 0], 62: [2, 8], 85: [2, -8], 154: [2, -8], 174: [0, 0] }),
  curl: keys({ 0: 0, 34: 16, 66: -26, 154: -26, 174: 0 }),
};

/**
 * Frames 62, 97, 118, 154 and 174 recur across body, face, mouth and wings, and must be moved
 * together. The small question mark is at scale 0 at both ends of its frames, 104 and 172, so it
 * neither pops in nor cuts off.
 */
export const dunno = lottieDocument({
  name: 'dunno',
  layers: [
    ...character({
      stand: { at: [252, 470], scale: 0.82 },
      body: {
        scale: keys({ 0: 1, 62: [0.98, 1.07], 97: [0.98, 1.07], 118: [1.02, 0.98], 134: 1 }),
        turn: keys({ 0: 0, 62: 4, 154: 4, 174: 0 }),
      },
      face: {
        at: keys({ 0: [0, 0], 62: [12, -18], 97: [12, -18], 118: [8, 0], 154: [8, 0], 174: [0, 0] }),
        turn: keys({ 0: 0, 62: 6, 154: 6, 174: 0 }),
      },
      eyes: {
        look: keys({ 21: [-14, -4], 29: [0, -4], 49: [0, -4], 61: [15, -8], 110: [15, -8], 122: [-14, -4] }),
        pupil: 0.85,
        brow: keys({ 0: [0, -6], 62: [16, -16], 154: [16, -16], 174: [0, -6] }),
      },
      rightEye: { lid: 0.25, brow: [-2, -4] },
      mouth: keys({
        0: [34, -8, 0],
        62: [16, 0, 0],
        97: [16, 0, 0],
        118: [42, -22, 0],
        154: [42, -22, 0],
        174: [34, -8, 0],
      }),
      tuft: { turn: keys({ 0: 0, 62: -14, 104: -14, 122: 24, 138: 6, 154: 10, 174: 0 }) },
      leftWing: { ...shrug, isBehind: true },
      rightWing: shrug,
    }),
    {
      name: 'large question',
      at: keys({ 0: [404, 124], 62: [410, 110], 154: [410, 110], 174: [404, 124] }),
      turn: keys({ 0: 10, 62: 22, 118: 4, 174: 10 }),
      scale: keys({ 30: 1.2, 62: 1.7, 154: 1.7, 174: 1.2 }, { 30: 'overshoot' }),
      items: [letter('?', 'accent', 15)],
      rim: 'own',
    },
    {
      name: 'small question',
      frames: [104, 172],
      at: [104, 126],
      turn: -18,
      scale: keys({ 104: 0, 120: 1.2, 156: 1.2, 172: 0 }, { 104: 'overshoot' }),
      items: [letter('?', paint.pink, 15)],
      rim: 'own',
    },
  ],
});

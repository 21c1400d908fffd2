/*
 * Plays a laughing fit with slaps of the wing, flying tears and two blinking laughs. The shaking
 * track moves body, face, mouth, tuft and the tears at the eyes together, while slap drives the
 * right wing alone.
 */
import { paint } from '../../drawings/shapes';
import { character } from '../character';
import { type Layer, lottieDocument } from '../kit/document';
import { every, follow, inTurn, keys, type Point } from '../kit/keyframes';
import type { Colour } from '../kit/shapeItems';
import { tear } from '../props';
import { word } from './lettering';

/**
 * 169 / 6.5 gives 26 steps, an even number, so the shaking ends on the 0 it started from.
 */
const shaking = inTurn(every(6.5, 0, 169), [0, 1]);
const slap = keys(
  { 81: 0, 90: 1, 103: 0, 105: 0, 114: 1, 129: 0, 138: 1, 146: 0 },
  { 90: 'fall', 114: 'fall', 138: 'fall' },
);

/**
 * The scale is 0 up to frame 42 and again at 70.158, so the drop is unseen at both ends of its
 * frames. A larger arc bends the path higher.
 */
const drop = (name: string, goal: Point, arc: number): Layer => ({
  name,
  frames: [36, 73],
  at: keys({ 43: [318, 262], 70.158: goal }, 'even', { 43: [16, -arc] }),
  turn: keys({ 43: -130, 70.158: -10 }, 'even'),
  scale: keys({ 42: 0, 43: 1, 66: 1.2, 70.158: 0 }, 'even'),
  items: tear(keys({ 43: 24, 51: 54, 66: 30 })),
  rim: 'own',
});

/**
 * The beat swaps the order of the two sizes, so one laugh grows while the other shrinks. Eight
 * steps bring each back to its first size at 169.
 */
const laugh = (name: string, at: Point, turn: number, colour: Colour, beat: number): Layer => ({
  name,
  at,
  turn,
  scale: inTurn(every(169 / 8, 0, 169), beat ? [0.8, 1.05] : [1.05, 0.8], 'overshoot'),
  items: word('HA', colour),
  rim: 'own',
});

/**
 * Multiplying by side mirrors the tears: the left one turns from 44 to 56 degrees, the right one
 * from -44 to -56.
 */
export const lol = lottieDocument({
  name: 'lol',
  frames: [0, 169],
  layers: [
    ...character({
      stand: { at: [256, 474], scale: 0.92, turn: keys({ 0: -3, 30: -3, 44: -12, 70: -9, 88: 7, 146: 5, 169: -3 }) },
      body: { scale: follow(shaking, (shake) => [1 + shake * 0.025, 1 - shake * 0.04]) },
      face: { at: follow(shaking, (shake) => [0, shake * 6 - 16]) },
      eyes: { open: 0, shut: 'happy' },
      mouth: follow(shaking, (shake) => [58, 18, 68 - shake * 14]),
      tuft: { turn: follow(shaking, (shake) => shake * 16 - 14) },
      leftWing: { lift: -42, shift: [4, 20] },
      rightWing: { lift: follow(slap, (up) => up * 62 - 36), shift: [0, 16], curl: follow(slap, (up) => up * -16) },
      onFace: [-1, 1].map((side) => ({
        name: side < 0 ? 'left tear' : 'right tear',
        parent: 'face',
        at: [side * 124, 36],
        turn: follow(shaking, (shake) => -side * (44 + shake * 12)),
        scale: 1.1,
        items: tear(),
      })),
    }),
    drop('low drop', [446, 390], 30),
    drop('high drop', [476, 330], 90),
    laugh('first laugh', [104, 88], -16, 'accent', 0),
    laugh('second laugh', [408, 92], 16, paint.pink, 1),
  ],
});

/*
 * Plays a stern character that wags a stop sign beside the words DON'T BE RUDE. The wagging track
 * swings the raised wing and, more faintly, face and tuft. Each letter is a layer of its own, and
 * the empty layer named words places, tilts and scales them together.
 */
import { circle, paint } from '../../drawings/shapes';
import { character } from '../character';
import { type Layer, lottieDocument } from '../kit/document';
import { every, follow, inTurn, keys } from '../kit/keyframes';
import type { Item } from '../kit/shapeItems';
import { letter } from './lettering';

/** Each word with the middle of its line, and the places of its signs along it. */
const lines = [
  ["DON'T", [-10, -84], [-108, -44, 22, 62, 104]],
  ['BE', [36, 0], [-30, 30]],
  ['RUDE', [44, 84], [-93, -31, 33, 93]],
] as const;

/**
 * Each word needs as many places as it has signs, since a lacking one would make x not a number.
 * The R of RUDE lands at 44 - 93 = -49.
 */
const letters = lines.flatMap(([text, [middle, y], places]) =>
  [...text].map(
    (sign, index): Layer => ({
      name: `${sign} of ${text}`,
      parent: 'words',
      frames: [51, 164],
      at: [middle + places[index]!, y],
      turn: index % 2 ? 3 : -4,
      items: [letter(sign, text === 'RUDE' ? paint.red : paint.orange, 18)],
      rim: 'shared',
    }),
  ),
);

/** Upright when the wing is raised. */
const stopSign: Item[] = [
  {
    at: [0, 160],
    turn: 118,
    items: [
      { d: circle(0, 0, 62), fill: paint.red },
      { d: 'M-32 0H32', stroke: paint.white, width: 22 },
    ],
  },
];

/**
 * Eleven frames pair with eleven values: still at 0 and 51, swinging from 64 to 155, back to 0 at
 * 179. A change of step or range needs a matching list.
 */
const wagging = inTurn([0, ...every(13, 51, 155), 179], [0, 0, 1, -1, 1, -1, 1, -1, 1, -1, 0]);

/**
 * The wing swings around a lift of 118, the same figure as the turn of the sign it holds. The
 * words start at scale 0.05 on frame 51, when the letters appear.
 */
export const rude = lottieDocument({
  name: 'rude',
  layers: [
    ...character({
      stand: { at: [164, 488], scale: 0.72 },
      body: {
        scale: keys({ 24: 1, 44: [1.07, 0.9], 56: [0.95, 1.08], 70: 1 }),
        turn: keys({ 24: 0, 44: -4, 57: 3, 160: 2, 176: 0 }),
      },
      face: { at: follow(wagging, (wag) => [wag * -10, 4]) },
      eyes: {
        lid: 0.42,
        pupil: 0.8,
        look: [2, 10],
        brow: [-14, 14],
        shut: 'flat',
        open: keys({ 14: 1, 19: 0, 25: 1 }),
      },
      mouth: keys({
        46: [26, -12, 0],
        54: [28, -8, 34],
        66: [22, -8, 8],
        76: [28, -8, 26],
        86: [20, -8, 8],
        98: [22, -8, 34],
        118: [26, -12, 0],
      }),
      tuft: { turn: follow(wagging, (wag) => wag * 8 - 28) },
      leftWing: { lift: -62, shift: [4, 22] },
      rightWing: {
        lift: follow(wagging, (wag) => 118 + wag * 12),
        curl: follow(wagging, (wag) => wag * -8),
        shift: [0, 64],
        holds: stopSign,
      },
    }),
    {
      name: 'words',
      at: keys({ 51: [296, 154], 70: [316, 160] }, 'brake'),
      turn: -10,
      scale: keys(
        { 51: 0.05, 57: 0.39, 70: 0.94, 96: 0.99, 125: 0.94, 153: 0.99, 175: 0.94 },
        { 51: 'even', 57: 'brake' },
      ),
    },
    ...letters,
  ],
});

import { box, oval, paint } from '../../drawings/shapes';
import { character, wingItems } from '../character';
import { lottieDocument } from '../kit/document';
import { follow, inTurn, keys, type Point } from '../kit/keyframes';
import type { Colour, Item } from '../kit/shapeItems';
import { tear } from '../props';
import { word } from './lettering';

const CARD = 'M110 26H448Q490 26 490 68V408Q490 450 448 450H64Q22 450 22 408V112Q22 96 34 84L82 38Q94 26 110 26z';

const button = (at: Point, label: string, face: Colour, side: Colour): Item => ({
  at,
  turn: 15,
  items: [
    { d: box(-86, -56, 172, 132, 34), fill: paint.grey },
    { d: oval(0, 16, 68, 48), fill: side },
    { d: oval(0, 0, 68, 48), fill: face },
    { d: 'M-42-6L-20-28M-22 0L2-26', stroke: paint.white, width: 8, opacity: 0.45 },
    { items: word(label, paint.ink, 56), at: [label.length > 5 ? -4 : -2, -88], scale: 0.52 },
  ],
});

const taps = [75, 81.9, 88.8, 95.7, 102.6, 109, 113.9].flatMap((first, index) => [
  first,
  first + (index < 5 ? 3.4 : 2.4),
]);
const tapping = inTurn(
  [...taps, 118.777],
  [
    [0, 0],
    [0, -9],
  ],
  'even',
);
const drift = keys({ 157: [-6, -10] });

/** How far it has gone from the green button towards the red one. */
const wavering = keys({ 61: 0, 85: 180, 111: 183, 132: 0 });

export const stake = lottieDocument({
  name: 'stake',
  frames: [0, 160],
  layers: [
    { name: 'card', items: [{ d: CARD, fill: paint.mist }], rim: 'shared' },
    {
      name: 'buttons',
      items: [
        button([160, 184], 'STAKE', paint.green, paint.pine),
        button([350, 232], 'UNSTAKE', paint.red, '#B8324A'),
      ],
    },
    ...character({
      stand: { at: follow(wavering, (x) => [134 + x * 0.9, 490]), scale: 0.6 },
      body: {
        scale: keys({ 44: 1, 56: [1.08, 0.9], 64: [0.96, 1.06], 74: 1 }),
        turn: keys({ 61: 0, 72: 6, 88: 0, 111: 0, 120: -6, 136: 0 }),
      },
      eyes: {
        look: keys({
          8: [0, -14],
          14: [14, -8],
          28: [14, -8],
          34: [0, -14],
          61: [0, -14],
          70: [12, -10],
          111: [12, -10],
          120: [0, -14],
        }),
        pupil: 0.7,
        brow: [6, -20],
      },
      mouth: [40, -10, 22],
      showsTeeth: true,
      tuft: { turn: keys({ 61: -40, 76: -60, 92: -40, 111: -40, 122: -14, 138: -40 }) },
      rightWing: { lift: -70, shift: [4, 30], frames: [0, 61] },
    }),
    {
      name: 'sweat',
      parent: 'body',
      at: keys({ 0: [-140, -262], 160: [-160, -180] }, 'even'),
      scale: 1.7,
      items: tear(),
      rim: 'own',
    },
    { name: 'reach', frames: [61, 180], at: { keyframes: [...tapping.keyframes, ...drift.keyframes] } },
    {
      name: 'arm',
      parent: 'reach',
      frames: [61, 180],
      at: follow(wavering, (x) => [220 + x * 0.9, 420 + x * 0.12]),
      turn: keys({ 61: 167, 85: 175, 111: 175.4, 132: 167 }),
      scale: 0.8,
      items: wingItems(keys({ 111: 0, 116: 24, 132: 0, 157: 8 }), 272),
      matte: [{ d: CARD, fill: paint.white }],
    },
  ],
});

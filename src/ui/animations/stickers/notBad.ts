/*
 * Plays a grudging nod with a thumb, while a puff of cloud opens into the words NOT BAD. The nod
 * track holds pairs of how far down and how tilted; face, tuft and thumb each take their part of
 * it. The letters are separate layers hung on an empty layer named words, which moves and grows
 * them as a group.
 */
import { oval, paint } from '../../drawings/shapes';
import { character } from '../character';
import { type Layer, lottieDocument } from '../kit/document';
import { follow, keys } from '../kit/keyframes';
import { letter } from './lettering';
import { thumbsUp } from './thumbsUp';

/** How far the head is down, and its tilt. */
const nod = keys({
  0: [0, 0],
  7: [16, -12],
  71: [-16, 10],
  94: [14, 2],
  104: [-8, 3],
  119: [14, 1],
  138: [-8, 3],
  158: [14, 1],
  177: [0, 0],
});

/**
 * Five ovals joined into one path. Their centres spread from x = 216 at size 0 to 256 + x at size
 * 1, the same shift that the words layer makes, so cloud and words travel together.
 */
const puff = follow(keys({ 46: 0.05, 52: 0.25, 61: 0.6, 74: 1, 100: 1.06 }, 'even'), (size) =>
  [-160, -84, 0, 84, 160]
    .map((x, index) => oval(216 + (x + 40) * size, 140 - (index % 2 ? 44 : 58) * size, (index % 4 ? 66 : 54) * size))
    .join(''),
);

/** Each with its place, and the frame by which it has faded. */
const signs = [
  ['N', -176, 176],
  ['O', -112, 170],
  ['T', -50, 173],
  ['B', 46, 176],
  ['A', 110, 172],
  ['D', 176, 174],
] as const;

/**
 * Height (x / 40) ** 2 and turn x / 18 set the letters on an arch: N, at -176, sits about 19 lower
 * than the middle and leans by about -10 degrees. They start at 69, just as the puff begins to
 * fade. A value of gone must lie after 136 and by 177.
 */
const letters = signs.map(
  ([sign, x, gone], index): Layer => ({
    name: sign,
    parent: 'words',
    frames: [69, 177],
    at: keys({ 78: [x, (x / 40) ** 2], 169: [x, (x / 40) ** 2 + (index % 2 ? 6 : -5)] }),
    turn: x / 18,
    scale: keys({ 134: 1.05, 177: 1.34 }),
    opacity: keys({ 136: 1, [gone]: 0.01 }, 'fall'),
    items: [letter(sign, 'accent', 17)],
    rim: 'shared',
  }),
);

/**
 * The thumb is mirrored on an inner item, which keeps the flip apart from the layer's own turn.
 */
export const notBad = lottieDocument({
  name: 'not bad',
  layers: [
    ...character({
      stand: { at: [238, 486], scale: 0.88 },
      body: {
        scale: keys({
          0: 1,
          7: [1.02, 0.98],
          27: 1,
          62: [0.98, 1.02],
          86: 1,
          98: [0.98, 1.02],
          116: [1.02, 0.98],
          138: [0.98, 1.02],
          159: [1.02, 0.98],
          178: 1,
        }),
      },
      face: { at: follow(nod, ([down, tilt]) => [tilt, down]), turn: follow(nod, ([, tilt]) => tilt) },
      eyes: {
        lid: 0.46,
        look: [6, 12],
        pupil: 0.85,
        brow: keys({ 7: [0, 0], 71: [14, -4], 158: [14, -4], 177: [0, 0] }),
      },
      rightEye: { lid: 0.3, look: [2, 6], brow: keys({ 7: [14, -8], 71: [28, -10], 158: [28, -10], 177: [14, -8] }) },
      mouth: keys({ 7: [28, -8, 0], 71: [36, -16, 0], 158: [36, -16, 0], 177: [28, -8, 0] }),
      tuft: { turn: follow(nod, ([down]) => down - 56) },
      leftWing: { lift: -50, shift: [4, 22] },
      rightWing: { lift: 66, shift: [-30, 20] },
    }),
    {
      name: 'thumb',
      parent: 'body',
      at: follow(nod, ([down]) => [208, down / 2 - 96]),
      turn: follow(nod, ([down]) => down / 2),
      items: [{ items: thumbsUp, scale: [-1, 1] }],
      rim: 'shared',
    },
    { name: 'words', at: keys({ 58: [216, 90], 78: [256, 76] }, 'fall'), scale: keys({ 58: 0.58, 78: 1 }, 'fall') },
    ...letters,
    {
      name: 'puff',
      frames: [46, 101],
      opacity: keys({ 69: 1, 100: 0 }, 'brake'),
      items: [{ d: puff, fill: paint.mist }],
    },
  ],
});

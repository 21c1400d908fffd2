/*
 * Builds a 180-frame face as a chain of layers found by name: "middle" carries the head, the head
 * carries the face and the sweat, and the face carries eyes and mouth, so the small moves of each
 * add up. The tracks that run through the whole document end on the value they start with, so
 * frame 180 joins frame 0 without a jump. Change a first value and its last together.
 */
import { circle, oval, paint } from '../drawings/shapes';
import { sadFace } from '../drawings/things';
import { type Layer, lottieDocument } from './kit/document';
import { follow, keys } from './kit/keyframes';
import { tear } from './props';

/** Where the mouth ends on the right, and how high it arches. */
const mouth = keys(
  {
    0: [92, 46],
    5: [84, 42],
    9: [72, 36],
    14: [58, 30],
    19: [48, 26],
    54: [30, 40],
    70: [48, 26],
    82: [52, 28],
    97: [58, 30],
    109: [68, 35],
    130: [82, 41],
    173: [92, 46],
  },
  { 0: 'fall', 5: 'even', 9: 'even', 14: 'brake', 70: 'fall', 82: 'even', 97: 'even', 109: 'even', 130: 'brake' },
);
/**
 * The left corner stays at -70 while the right one moves with x, and y lifts both curves, up being
 * negative. At frame 0, [92, 46] puts the corner at 76 and the upper handles at -64.4; by frame
 * 54, [30, 40] has drawn it in to 14. The commands stay the same at each keyframe, which the morph
 * needs.
 */
const lips = follow(mouth, ([x, y]) => `M-70 0C-50 ${-y * 1.4} ${x - 24} ${-y * 1.4} ${x - 16} 0Q0 ${-y / 2}-70 0z`);

/**
 * `side` is -1 or 1 and mirrors place, cheek and brow tilt. Only the inner group is squashed, to
 * 0.16 of its height, so a blink leaves cheek and brow in shape.
 */
const eye = (side: number): Layer => ({
  name: side < 0 ? 'left eye' : 'right eye',
  parent: 'face',
  at: [side * 68, -26],
  items: [
    { d: oval(side * 36, 56, 26, 16), fill: paint.pink },
    {
      scale: keys({ 19: 1, 28: [1.3, 0.16], 38: [1.3, 0.16], 50: 1.15, 70: 1, 128: 1, 134: [1.2, 0.16], 142: 1 }),
      items: [
        { d: oval(0, 0, 24, 32), fill: paint.ink },
        { d: circle(-7, -12, 9), fill: paint.white },
      ],
    },
    {
      d: 'M-28 0Q0 8 28 0',
      stroke: paint.ink,
      width: 16,
      at: keys({ 19: [0, -58], 33: [0, -42], 54: [0, -72], 83: [0, -58] }),
      turn: side * 22,
    },
  ],
});

/** A face that hangs its head, draws a deep breath and sighs. */
export const errorFace = lottieDocument({
  name: 'error face',
  layers: [
    { name: 'middle', at: [256, 247] },
    {
      name: 'head',
      parent: 'middle',
      at: keys({ 0: [0, 14], 19: [0, 8], 33: [0, 26], 54: [0, 0], 70: [0, 24], 83: [0, 10], 114: [0, 14] }),
      scale: keys({ 19: 1, 33: [1.06, 0.93], 54: [0.95, 1.05], 70: [1.05, 0.95], 83: [0.99, 1.01], 114: 1 }),
      items: [{ items: sadFace.slice(0, 2), scale: 3.4 }],
      rim: 'shared',
    },
    {
      name: 'face',
      parent: 'head',
      turn: keys({ 0: 37, 19: 33, 33: 4, 54: 4, 70: 14.285, 162: 37 }),
      at: keys({ 0: [0, 8], 19: [1, -12], 33: [0, 30], 54: [-1, -52], 70: [0, 15], 83: [0, -5], 114: [0, 8] }),
    },
    eye(-1),
    eye(1),
    {
      name: 'mouth',
      parent: 'face',
      turn: keys({ 0: 2, 19: -3, 70: -3, 144: 2 }),
      at: keys({ 0: [0, 100], 19: [14, 106], 70: [14, 106], 144: [0, 100] }),
      items: [{ d: lips, fill: paint.ink, stroke: paint.ink, width: 18 }],
    },
    {
      name: 'sweat',
      parent: 'head',
      frames: [72, 170],
      at: keys({ 84: [140, -128], 168: [176, -30] }),
      scale: keys({ 72: 0, 86: 1.4, 150: 1.4, 169: 0 }, { 72: 'overshoot' }),
      items: tear(),
      rim: 'own',
    },
  ],
});

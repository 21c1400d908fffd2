/*
 * Plays a character that hops in profile, notices the viewer, waves and says hi. The greeting
 * track drives the turn towards the viewer: facing is 1 - share, and the head tilt and the shift
 * of the waving wing grow with share. Mouth, wave and speech bubble have their own keys, timed to
 * the rise of greeting at 54 to 67 and its fall at 142 to 155.
 */
import { paint } from '../../drawings/shapes';
import { character } from '../character';
import { lottieDocument } from '../kit/document';
import { follow, keys } from '../kit/keyframes';
import { word } from './lettering';

/** 0 in profile, 1 when it has seen you. */
const greeting = keys({ 54: 0, 67: 1, 142: 1, 155: 0 });

/**
 * In the wave, curl is offset from lift by about half a beat: lift turns at 79, 90 and 101, curl
 * at 85, 96 and 107, so the tip trails the arm. The eyes jump where a key is set to hold and glide
 * elsewhere, as from 54 to 67. In the bubble, the word sits at y -66, midway between the top edge
 * at -114 and the bottom at -18.
 */
export const hello = lottieDocument({
  name: 'hello',
  frames: [5, 155],
  layers: [
    ...character({
      stand: { at: [232, 484], scale: 0.9 },
      body: {
        scale: keys({
          18: 1,
          29: [1.08, 0.92],
          39: [0.97, 1.05],
          48: 1,
          54: 1,
          61: [1.05, 0.95],
          70: [0.98, 1.04],
          80: 1,
        }),
        turn: keys({ 54: 0, 69: -10, 80: -7, 142: -7, 155: 0 }),
      },
      facing: follow(greeting, (share) => 1 - share),
      face: {
        at: keys({ 18: [0, 0], 29: [0, 16], 39: [0, -16], 48: [0, 0] }),
        scale: keys({ 18: 1, 29: [1.03, 0.96], 39: [0.99, 1.01], 48: 1 }),
        turn: follow(greeting, (share) => -9 * share),
      },
      eyes: {
        look: keys(
          {
            4: [4, 0],
            20: [13, 0],
            39: [-13, 0],
            54: [0, 0],
            67: [0, 3],
            76: [0, 0],
            102: [9, 0],
            128: [0, 0],
            142: [0, 0],
            154: [4, 0],
          },
          { 4: 'hold', 20: 'hold', 39: 'hold', 76: 'hold', 102: 'hold', 128: 'hold' },
        ),
      },
      mouth: keys({
        54: [26, 10, 0],
        67: [52, 16, 38],
        104: [52, 16, 38],
        122: [48, 16, 30],
        142: [48, 16, 30],
        155: [26, 10, 0],
      }),
      showsTeeth: true,
      tuft: { turn: keys({ 18: 0, 31: -16, 42: 14, 54: 0, 64: 20, 76: -18, 90: 0 }) },
      tail: keys({ 18: 0, 29: 16, 39: -10, 48: 0 }),
      rightWing: {
        isBehind: true,
        lift: keys({ 52: 4, 68: 160, 79: 116, 90: 160, 101: 116, 112: 160, 123: 116, 136: 156, 154: 4 }),
        curl: keys({ 52: 0, 62: 22, 74: -20, 85: 20, 96: -20, 107: 20, 118: -20, 130: 20, 145: -20, 155: 0 }),
        shift: follow(greeting, (share) => [share * 22, share * -14]),
      },
    }),
    {
      name: 'speech bubble',
      at: [372, 142],
      scale: keys({ 56: 0.8, 68: 1, 140: 1, 154: 0.8 }, { 56: 'overshoot' }),
      turn: keys({ 56: 4, 79: 12, 101: 4, 123: 12, 154: 4 }),
      items: [
        {
          d: 'M-14-114H52C112-114 112-18 52-18H24L-6 6L-4-18H-14C-74-18-74-114-14-114z',
          fill: 'accent',
          stroke: 'accent',
          width: 8,
        },
        { items: word('HI!', paint.white, 42), at: [25, -66], scale: 0.85 },
      ],
      rim: 'own',
    },
  ],
});

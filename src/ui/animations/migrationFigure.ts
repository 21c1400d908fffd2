/*
 * Three hops driven by a single height track: `follow` derives the stand, body stretch, mouth,
 * feet and left wing from it, so they keep its frames and eases and can't drift apart. Face, eyes,
 * tuft, right wing and coin have timings of their own, which must be moved by hand if the hops
 * are. The wallet hangs on the layer "body" and the coin on "right wing", by name.
 */
import { paint } from '../drawings/shapes';
import { nativeCoin, wallet } from '../drawings/things';
import { character } from './character';
import { lottieDocument } from './kit/document';
import { follow, keys } from './kit/keyframes';

/**
 * Height above the ground, in canvas units; below 0 the figure crouches. Frame 20 gives 29, so it
 * stands at y 427 with the body at about [0.964, 1.048]; frame 38 gives -12.5, so y is 468.5 and
 * the body takes the fixed squash [1.07, 0.9]. "brake" slows the rise towards the top and "fall"
 * speeds up the drop.
 */
const height = keys(
  { 0: 0, 20: 29, 38: -12.5, 53: 0, 73: 29, 91: -14, 106: 0, 126: 29, 144: -12.5, 165: 4, 179: 0 },
  { 0: 'brake', 20: 'fall', 53: 'brake', 73: 'fall', 106: 'brake', 126: 'fall' },
);

/** The owl hops along, a new wallet under one wing and a coin held high in the other. */
export const migrationFigure = lottieDocument({
  name: 'migration',
  layers: [
    ...character({
      stand: {
        at: follow(height, (up) => [240, 456 - up]),
        turn: keys({ 3: 0, 41: 5, 94: -5, 148: 4.5, 179: 0 }),
        scale: 0.85,
      },
      body: { scale: follow(height, (up) => (up < 0 ? [1.07, 0.9] : [1 - up / 800, 1 + up / 600])) },
      face: {
        at: keys(
          {
            0: [0, 0],
            20: [0, -11],
            38: [10, 18],
            73: [0, -6],
            92: [-9, 24],
            126: [0, -7],
            145: [12, 16],
            179: [0, 0],
          },
          'smooth',
          { 38: [6, 0], 92: [-6, 0] },
        ),
      },
      eyes: { shut: 'happy', open: keys({ 82: 1, 88: 0, 108: 0, 116: 1 }) },
      mouth: follow(height, (up) => [32, 12, 22 + up / 3]),
      tuft: { turn: keys({ 0: 0, 24: -12, 44: 22, 74: -4, 97: -28, 128: 0, 150: 20, 168: -6, 179: 0 }) },
      feet: { at: follow(height, (up) => [0, Math.max(0, up / 3)]) },
      leftWing: { lift: follow(height, (up) => up / 3 - 8), shift: [4, 4] },
      rightWing: {
        lift: keys({ 0: 160, 23: 159, 64: 172, 83: 156, 118: 172, 160: 160 }),
        curl: keys({ 0: 0, 60: 14, 80: -12, 115: 12, 160: 0 }),
        shift: [0, -10],
      },
      onFace: [
        {
          name: 'wallet',
          parent: 'body',
          at: [-116, -58],
          turn: -8,
          scale: 1.25,
          items: wallet('accent', paint.ink),
          rim: 'own',
        },
      ],
    }),
    {
      name: 'wrist',
      parent: 'right wing',
      at: keys({ 0: [-14, 140], 57: [-20, 176], 77: [-10, 128], 112: [-20, 170], 160: [-14, 140] }),
      turn: keys({ 0: 151, 23: 150, 64: 166, 83: 150, 118: 170, 160: 151 }),
      items: [{ items: nativeCoin, scale: 1.5 }],
      rim: 'own',
    },
  ],
});

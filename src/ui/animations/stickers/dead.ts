/*
 * Draws the character lying over on the ground while a fly circles above. The left wing is passed
 * as null and a separate limp wing is laid down from wingItems. Two layers from the same function
 * carry the fly, each running the same path from its own start frame.
 */
import { circle, oval, paint } from '../../drawings/shapes';
import { character, wingItems } from '../character';
import { type Layer, lottieDocument } from '../kit/document';
import { every, inTurn, keys, repeated } from '../kit/keyframes';

/**
 * The path starts and ends at [300, 150], so one round can follow another without a jump.
 */
const flight = keys(
  {
    0: [300, 150],
    12: [314, 140],
    23: [300, 150],
    61: [232, 98],
    99: [300, 150],
    111: [314, 140],
    122: [300, 150],
    149: [368, 98],
    179: [300, 150],
  },
  'even',
  { 23: [-90, 50], 61: [70, -80], 122: [80, 50], 149: [-70, -80] },
);

/** One round of the fly. The round before it ends where this one begins. */
function fly(name: string, first: number): Layer {
  // Beats of 3 frames give 60 steps in a round, an even number, so the two alternating turns end
  // on the one they began with.
  const flaps = every(3, first, first + 180);
  const wing = (x: number, turns: number[]) => ({
    d: oval(x, -22, 11, 19),
    fill: paint.sky,
    turn: inTurn(flaps, turns, 'even'),
  });
  return {
    name,
    frames: [first, first + 180],
    at: repeated([first], flight),
    turn: 21,
    items: [
      wing(-6, [-20, -56]),
      wing(6, [24, 60]),
      { d: oval(0, 0, 20, 15), fill: paint.ink },
      { d: circle(-11, -3, 5), fill: paint.white },
    ],
    rim: 'own',
  };
}

/**
 * Tuft, feet and right wing twitch from frame 96 and end on their starting values. The fly, whose
 * round began at 36, reaches its key 61 at frame 97, so retime them together.
 */
export const dead = lottieDocument({
  name: 'dead',
  layers: [
    { name: 'ground', items: [{ d: oval(262, 458, 224, 26), fill: paint.mist }], rim: 'shared' },
    ...character({
      stand: { at: [432, 322], turn: -98, scale: 0.9 },
      body: { scale: [0.9, 1.02] },
      face: { turn: 14 },
      eyes: { open: 0, shut: 'crossed' },
      mouth: [26, -8, 14],
      tuft: { turn: keys({ 100: -62, 108: -46, 122: -68, 136: -62 }) },
      feet: { at: keys({ 96: [0, 10], 100: [10, 30], 105: [0, 10], 109: [8, 26], 118: [0, 10] }) },
      leftWing: null,
      rightWing: { lift: keys({ 96: -6, 102: 30, 116: -10, 124: -6 }) },
      onFace: [
        {
          name: 'tongue',
          parent: 'mouth',
          at: [-8, 10],
          turn: 48,
          items: [
            { d: 'M-17 0V32C-17 56 17 56 17 32V0z', fill: paint.red },
            { d: 'M0 6V28', stroke: paint.ink, width: 4, opacity: 0.3 },
          ],
        },
      ],
    }),
    { name: 'limp wing', at: [316, 440], turn: -84, scale: 0.86, items: wingItems(-10), rim: 'shared' },
    fly('fly, round before', -144),
    fly('fly', 36),
  ],
});

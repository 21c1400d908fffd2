/*
 * Plays a delighted owl tossing a spinning coin between piles of money. The coin is drawn in a
 * stack of its own, from two layers sets that take turns showing a quarter turn. The main document
 * plays that stack on a layer that rides the toss track, while glee squashes the owl at each
 * catch.
 */
import { box, oval, paint } from '../../drawings/shapes';
import { dollarCoin, nativeCoin } from '../../drawings/things';
import { character } from '../character';
import { type Layer, lottieDocument } from '../kit/document';
import { follow, inTurn, type Keyframes, keys } from '../kit/keyframes';
import type { Item } from '../kit/shapeItems';
import { twinkle } from '../props';

const RADIUS = 34;

/** A quarter turn of the coin, and its sign. `breadth` is 1 face-on; the edge shows on `side`. */
function quarterTurn(name: string, side: number, breadth: Keyframes<number>, opacity: Keyframes<number>): Layer[] {
  // The floor of 0.5 keeps the disc from collapsing to nothing when edge-on.
  const across = (share: number) => Math.max(0.5, share * RADIUS);
  // Half the visible thickness: 6.75 edge-on, 0 face-on, with its sign set by side.
  const half = (share: number) => side * 6.75 * (1 - share);
  const disc = (shift: number, size = 1) =>
    follow(breadth, (share) => oval(shift * half(share), 0, across(share) * size, RADIUS * size));
  // A rectangle that fills the gap between the two discs, which sit at plus and minus half.
  const edge = follow(breadth, (share) => `M${-half(share)} ${-RADIUS}H${half(share)}V${RADIUS}H${-half(share)}z`);
  const shine = follow(
    breadth,
    (share) => `M${share * -24 - half(share)} -8Q${share * -21 - half(share)}-21 ${share * -9 - half(share)}-25`,
  );
  // The sign is a layer of its own, so it must repeat the scale of 2 by hand: its offset is 2 *
  // half and its width share * 2.
  return [
    {
      name,
      at: [256, 256],
      scale: 2,
      opacity,
      items: [
        { d: disc(1), fill: paint.amber },
        { d: edge, fill: paint.amber },
        { d: disc(-1), fill: paint.yellow },
        { d: disc(-1, 0.8), fill: paint.amber },
        { d: shine, stroke: paint.white, width: follow(breadth, (share) => share * 3), opacity: 0.7 },
      ],
      rim: 'shared',
    },
    {
      name: `${name}, sign`,
      at: follow(breadth, (share) => [256 - 2 * half(share), 256]),
      scale: follow(breadth, (share) => [share * 2, 2]),
      opacity,
      items: nativeCoin.slice(-1),
    },
  ];
}

/**
 * Opacity switches without fading: opening shows from 85 to 112 and from 139 to 167, closing from
 * 112 to 139 and from 166. Each breadth jumps back to its start while its set is hidden, as
 * opening does between 138 and 139.
 */
const coin = [
  ...quarterTurn(
    'opening coin',
    1,
    keys({ 85: 0, 111.484: 1, 138: 1, 139: 0, 165.484: 1 }, { 85: 'brake', 139: 'brake' }),
    keys({ 84: 0, 85: 1, 112: 0, 139: 1, 167: 0 }, 'hold'),
  ),
  ...quarterTurn(
    'closing coin',
    -1,
    keys({ 113: 1, 139: 0, 165: 0, 166: 1, 192: 0 }, { 113: 'fall', 166: 'fall' }),
    keys({ 111: 0, 112: 1, 139: 0, 166: 1, 193: 0 }, 'hold'),
  ),
];

/**
 * Coins are 26 high and set 25 apart, so they overlap slightly. The remainder gives a fixed,
 * uneven stagger: levels 0, 1 and 2 shift by -6, 1 and -4.
 */
const pile = (x: number, height: number): Item[] =>
  Array.from({ length: height }, (_, level) => ({
    d: box(-44, -13, 88, 26, 11),
    fill: level % 2 ? paint.amber : paint.yellow,
    at: [x + ((level * 7) % 12) - 6, 466 - level * 25],
  }));

/** 1 at the top of a toss. */
const toss = keys({ 14: 0, 58: 1, 103.5: 0, 148: 1, 193: 0 }, { 14: 'brake', 58: 'fall', 103.5: 'brake', 148: 'fall' });
/**
 * The four values repeat, so 1 falls on 14, 103.5 and 193, the frames where toss is 0 and the coin
 * is caught.
 */
const glee = inTurn([14, 24, 44, 92, 103.5, 114, 134, 182, 193], [1, -1, 0, 0]);

/**
 * The stack's frames 85 to 193 are spread over 14 to 193, so a quarter turn of 27 frames takes
 * about 45 and the coin is face-on near the top of each toss. The offset of -256 cancels the
 * coin's own centre.
 */
export const money = lottieDocument({
  name: 'money',
  frames: [14, 193],
  stacks: { comp_0: coin },
  layers: [
    ...character({
      stand: { at: [222, 478], scale: 0.88 },
      body: { scale: follow(glee, (squash) => [1 + squash * 0.04, 1 - squash * 0.05]), turn: -3 },
      face: { at: follow(toss, (up) => [4, up * -10]) },
      eyes: {
        glint: dollarCoin.slice(-1).map((sign) => ({ ...sign, stroke: paint.pine })),
        pupil: follow(glee, (squash) => 1.9 - squash * 0.2),
        look: [0, 0],
      },
      mouth: follow(toss, (up) => [44, 16, 30 + up * 14]),
      tuft: { turn: follow(glee, (squash) => squash * 16 - 12) },
      leftWing: { lift: -24 },
      rightWing: { lift: follow(glee, (squash) => 118 - squash * 22), curl: -16, shift: [0, 20] },
    }),
    { name: 'piles', items: [...pile(72, 5), ...pile(138, 2), ...pile(436, 4), ...pile(362, 2)], rim: 'own' },
    { name: 'toss', at: follow(toss, (up) => [416, 250 - up * 150]) },
    { name: 'coin', parent: 'toss', at: [-256, -256], plays: 'comp_0', frames: [14, 193], span: [85, 193] },
    twinkle([58, 290], [30, 48, 70]),
    twinkle([312, 64], [48, 62, 84], 2, paint.mint),
    twinkle([76, 130], [110, 128, 150], 2.6),
    twinkle([470, 226], [138, 154, 174], 1.8, paint.pink),
  ],
});

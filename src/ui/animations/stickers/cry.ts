/*
 * Two tracks time the crying: `sobs` shakes body, tuft and wings, while `wailing` opens the mouth,
 * shuts the eyes and lengthens the rivers. The flying tears run on their own frames and have no
 * parent, so they don't move with the figure.
 */
import { oval, paint } from '../../drawings/shapes';
import { character } from '../character';
import { type Layer, lottieDocument } from '../kit/document';
import { type Ease, follow, inTurn, keys, type Point } from '../kit/keyframes';
import { tear } from '../props';

/**
 * Eleven frames take 0 and 1 in turn, so the track both starts and ends at 0; an even count would
 * leave the body squashed after frame 118.
 */
const sobs = inTurn([30, 39, 47, 56, 64, 74, 83, 90, 99, 108, 118], [0, 1]);
/** 1 while it wails, 0 while it only snivels. */
const wailing = keys({ 14: 0, 26: 1, 114: 1, 132: 0 });

/**
 * One layer serves for all falls of a side, so they must be in order and not touch: a shared frame
 * would lose one of its two values.
 */
function drop(side: number, falls: readonly (readonly [number, number])[]): Layer {
  // The middle lies halfway in time: 24 to 49.428 gives 36.714. The keys aren't in numeric order
  // here, but `keys` sorts them.
  const eachFall = <T>(first: T, middle: T, last: T) =>
    Object.fromEntries(
      falls.flatMap(([from, to]) => [
        [from, first],
        [(from + to) / 2, middle],
        [to, last],
      ]),
    ) as Record<number, T>;
  // Canvas coordinates mirrored about x 256: 108 becomes 364 on the right and 148 on the left.
  const place = (x: number, y: number): Point => [256 + side * x, y];
  // At the end of a fall the scale is 0 and holds, which hides the drop's way back to the eye
  // until the next fall starts at 0.9. The bends lift the path into an arc.
  return {
    name: side < 0 ? 'left tear' : 'right tear',
    frames: [24, falls.at(-1)![1]],
    at: keys(
      eachFall(place(108, 270), place(178, 270), place(206, 430)),
      'even',
      eachFall([side * 4, -40], [side * 8, -20], [0, 0]),
    ),
    turn: keys(eachFall(side * -130, side * -60, side * -5), 'even'),
    scale: keys(eachFall(0.9, 1.4, 0), eachFall<Ease>('fall', 'fall', 'hold')),
    items: tear(keys(eachFall(30, 48, 26))),
    rim: 'own',
  };
}

/**
 * On the right the lower end runs from y 84 at share 0 to 170 at share 1.
 */
const river = (side: number) =>
  follow(wailing, (share) => `M${side * 72} 40Q${side * 90} ${60 + share * 30} ${side * 86} ${84 + share * 86}`);

/**
 * The last falls end by frame 111.6, before the wailing starts to fade at 114.
 */
export const cry = lottieDocument({
  name: 'cry',
  layers: [
    {
      name: 'puddle',
      at: [256, 464],
      scale: keys({ 24: 0.84, 118: 1, 180: 0.84 }),
      items: [{ d: oval(0, 0, 214, 28), fill: paint.sky }],
      rim: 'shared',
    },
    ...character({
      stand: {
        at: [256, 470],
        scale: keys({
          0: 1,
          14: [0.97, 1.05],
          26: [1.04, 0.95],
          34: 1,
          132: 1,
          140: [0.98, 1.03],
          148: 1,
          154: [0.98, 1.03],
          166: 1,
        }),
      },
      body: { scale: follow(sobs, (sob) => [1 + sob * 0.025, 1 - sob * 0.035]) },
      face: { at: follow(wailing, (share) => [0, 6 - share * 16]) },
      eyes: { open: follow(wailing, (share) => 1 - share), shut: 'tight', pupil: 1.25, look: [0, 2], brow: [0, -22] },
      mouth: follow(wailing, (share) => [26 + share * 18, -16 - share * 22, share * 52]),
      tuft: { turn: follow(sobs, (sob) => 48 + sob * 12) },
      leftWing: { lift: follow(sobs, (sob) => 2 + sob * 12) },
      rightWing: {
        lift: follow(sobs, (sob) => -138 + sob * 8),
        shift: follow(sobs, (sob) => [22 + sob * 9, 66 + sob * 3]),
        curl: follow(sobs, (sob) => sob * 10),
      },
      onFace: [
        {
          name: 'rivers',
          parent: 'face',
          items: [-1, 1].flatMap((side) => [
            { d: river(side), stroke: paint.sky, width: 28 },
            { d: `M${side * 34} 36Q${side * 60} 46 ${side * 90} 34`, stroke: paint.sky, width: 16 },
          ]),
        },
      ],
    }),
    drop(-1, [
      [24, 49.428],
      [51.547, 83.334],
      [85.453, 109.5],
    ]),
    drop(1, [
      [24, 49.428],
      [51.547, 85.453],
      [87.572, 111.6],
    ]),
  ],
});

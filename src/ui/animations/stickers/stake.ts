/*
 * Plays an owl that wavers between two buttons and taps in the air before the red one. The
 * wavering track slides both the owl and its arm across the card. The arm replaces the right wing
 * and adds three motions: the reach layer hovers and taps, the arm layer slides and turns, and the
 * reach track bends the limb.
 */
import { box, oval, paint } from '../../drawings/shapes';
import { character, wingItems } from '../character';
import { lottieDocument } from '../kit/document';
import { follow, inTurn, keys, type Point } from '../kit/keyframes';
import type { Colour, Item } from '../kit/shapeItems';
import { tear } from '../props';
import { word } from './lettering';

/**
 * Serves both as the visible card and as the arm's matte, so the arm is cut off exactly at the
 * card's edge.
 */
const CARD = 'M110 26H448Q490 26 490 68V408Q490 450 448 450H64Q22 450 22 408V112Q22 96 34 84L82 38Q94 26 110 26z';

/**
 * The side disc lies 16 lower than the face, which gives the button its depth.
 */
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

/**
 * Each tap gives two frames, its start and the moment 3.4 later, or 2.4 for the last two, quicker
 * taps.
 */
const taps = [75, 81.9, 88.8, 95.7, 102.6, 109, 113.9].flatMap((first, index) => [
  first,
  first + (index < 5 ? 3.4 : 2.4),
]);
/**
 * The two points alternate, so the hand is down at each start and 9 higher at the second frame.
 * The fifteenth frame, 118.777, brings it down again.
 */
const tapping = inTurn(
  [...taps, 118.777],
  [
    [0, 0],
    [0, -9],
  ],
  'even',
);
/**
 * The three parts are joined into one track below, so they must stay in order of time without
 * overlapping: 0 to 14, 75 to 118.777, then 157.
 */
const aside: Point = [-6, -10];
/** It has drifted aside by the end, and comes back as the wing is drawn in. */
const hovering = [keys({ 0: aside, 14: [0, 0] }), tapping, keys({ 157: aside })];

/** How far it has gone from the green button towards the red one. */
const wavering = keys({ 61: 0, 85: 180, 111: 183, 132: 0 });

interface Reach {
  /**
   * The control point of the curve, so the arm bends towards it without passing through it.
   */
  elbow: Point;
  /**
   * The end of the arm's line and also the place of the feathers, which keeps the two joined.
   */
  wrist: Point;
  /** Which way the feathers point, from hanging down. */
  hand: number;
}

/**
 * As text in the arm's path, the points become M0 0Q46,14 52,-34.
 */
const drawnIn: Reach = { elbow: [46, 14], wrist: [52, -34], hand: 170 };
const pressing: Reach = { elbow: [64, -84], wrist: [6, -148], hand: 150 };
const trailing: Reach = { elbow: [66, -80], wrist: [22, -142], hand: 166 };
const resting: Reach = { elbow: [66, -82], wrist: [8, -144], hand: 146 };

/** From the shoulder. The wing is drawn in while the owl only looks at the buttons. */
const reach = keys(
  { 0: resting, 14: drawnIn, 46: drawnIn, 61: pressing, 111: pressing, 116: trailing, 132: pressing, 157: resting },
  { 46: 'strong' },
);

/**
 * The reach starts and ends on resting and hovering on aside, so the loop closes. The sweat drop
 * slides from -262 to -180 and is at scale 0 at both 0 and 160, which hides its return to the top.
 */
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
    { name: 'reach', at: { keyframes: hovering.flatMap(({ keyframes }) => keyframes) } },
    {
      name: 'arm',
      parent: 'reach',
      at: follow(wavering, (x) => [214 + x * 0.86, 404 + x * 0.14]),
      turn: keys({ 61: -5, 85: 3, 111: 3.4, 132: -5 }),
      items: [
        // A browser cuts a matted layer off close to its outlines, and leaves the width of lines out.
        { d: box(-60, -240, 180, 300, 0), fill: paint.white, opacity: 0 },
        { d: follow(reach, ({ elbow, wrist }) => `M0 0Q${elbow} ${wrist}`), stroke: paint.rust, width: 42 },
        {
          items: wingItems(0, 96),
          at: follow(reach, ({ wrist }) => wrist),
          turn: follow(reach, ({ hand }) => hand),
          scale: 0.62,
        },
      ],
      matte: [{ d: CARD, fill: paint.white }],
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
      rightWing: null,
    }),
    {
      name: 'sweat',
      parent: 'body',
      at: keys({ 0: [-140, -262], 160: [-160, -180] }, 'even'),
      scale: keys({ 0: 0, 12: 1.7, 146: 1.7, 160: 0 }),
      items: tear(),
      rim: 'own',
    },
  ],
});

import { circle, paint } from '../drawings/shapes';
import { hourglass } from '../drawings/things';
import { type Layer, lottieDocument } from './kit/document';
import { keys, type Point, repeated } from './kit/keyframes';
import type { Colour, Item } from './kit/shapeItems';

// The stacks are drawn around the middle of the canvas, since a stack is cut off at its edges.
const MIDDLE: Point = [256, 256];
const onClock = { parent: 'clock', at: [-256, -256] } as const;

/** The frame in which a streak comes in, its tilt, and when its dash sets out, if that is earlier. */
const streakRuns = [
  [0, 0],
  [7, 0],
  [13, 0, 11.979],
  [19, -5.38, 16.957],
  [29, -5.38, 25.256],
  [35, -5.38, 31.256],
  [39, -5.38, 35.256],
  [47, 1.312, 43.256],
  [52, -5.38],
  [57, 1.301],
  [62, -5.38],
  [71, -5.38],
  [76, 1.301],
  [81, -5.38],
  [157, 9.968],
] as const;

/** Dashes of sand that slide down the heap, higher and higher as it grows. */
const streaks = (stroke: Colour): Layer[] =>
  streakRuns.map(([first, turn, start = first], index) => {
    const end = first === 0 ? 25 : start + 20.744;
    const trim = [
      keys({ [start]: 0, [end]: 1 }, 'even'),
      keys({ [start]: 0, [start + 1.66]: 0.14, [end]: 1 }, 'even'),
    ] as const;
    return {
      name: `streak ${index + 1}`,
      frames: [first, first + 25],
      at: [260 + (index % 2) * 6, 366 - (first > 100 ? 8 : first * 0.6)],
      turn,
      items: [{ d: 'M0 0Q10 2 18 8Q26 14 34 20Q44 26 50 31Q56 35 60 38', stroke, width: 6, trim }],
    };
  });

const grain = (x: number, y: number): Item => ({ d: circle(x, y, 5), fill: paint.rust });

const fallingGrain = (x: number, starts: number[]): Item => ({
  ...grain(x, 0),
  at: repeated(starts, keys({ 0: [0, 0], 21: [2, 150] }, { 21: 'hold' })),
  opacity: repeated(starts, keys({ 0: 0, 3: 1, 11: 1, 21: 0 }, 'even')),
});

const restingGrains = [-72, -58, -46, -33, -20, -8, 6, 19, 31, 45, 58, 72].map((x, index) =>
  grain(x, [0, Math.abs(x) / 6 - 12, 2][index % 3]!),
);

const grains: Layer[] = [
  {
    name: 'resting grains',
    at: keys({ 118: [256, 398], 135: [256, 354] }, 'strong'),
    opacity: keys({ 0: 0.4, 118: 0.4, 130: 0 }),
    items: restingGrains,
  },
  {
    // The clock is upside down by now.
    name: 'grains of the new heap',
    at: [256, 114],
    turn: 180,
    opacity: keys({ 158: 0, 180: 0.4 }, 'even'),
    items: restingGrains,
  },
  {
    name: 'falling grains',
    at: keys({ 135: [256, 250], 137: [256, 262] }),
    scale: keys({ 111: 1, 136: 1, 137: [1, -1] }, 'hold'),
    items: [
      fallingGrain(-5, [0, 22, 44, 66, 88, 137, 159]),
      fallingGrain(4, [-15, 7, 29, 51, 73, 95, 143, 165]),
      fallingGrain(-1, [-8, 14, 36, 58, 80, 150, 172]),
    ],
  },
  {
    name: 'shade',
    at: MIDDLE,
    items: [{ d: 'M-96-151H96v12H-96zM-96 139H96v12H-96z', fill: paint.ink, opacity: 0.12 }],
  },
];

/** Sand in the lower bulb. It has run down to a heap by frame 112, and slides to the neck as the clock turns over. */
const lowerSand = keys(
  {
    0: 'M-92 150C-92 146-91 142-90 138C-50 136-24 116 0 110C24 116 50 136 90 138C91 142 92 146 92 150z',
    112: 'M-92 150C-92 130-85 112-76 97C-50 76-24 52 0 46C24 52 50 76 76 97C85 112 92 130 92 150z',
    122: 'M-92 150C-92 130-85 112-76 97C-50 76-24 52 0 46C24 52 50 76 76 97C85 112 92 130 92 150z',
    130: 'M-60 128C-90 130-70 84-48 62C-30 42-20 30 0 24C20 30 30 42 48 62C70 84 90 130 60 128z',
    138: 'M-88 126C-80 96-60 74-44 56C-24 34-16 4 0 4C16 4 24 34 44 56C60 74 80 96 88 126z',
    180: 'M-80 106C-72 88-58 72-44 56C-24 34-16 4 0 4C16 4 24 34 44 56C58 72 72 88 80 106z',
  },
  'even',
);

/** Sand in the upper bulb. At frame 180 each bulb looks as the other did at 0. */
const upperSand = keys(
  {
    0: 'M80-106C72-88 58-72 44-56C24-34 16-4 0-4C-16-4-24-34-44-56C-58-72-72-88-80-106z',
    70: 'M50-63C48-60 46-58 44-56C24-34 16-4 0-4C-16-4-24-34-44-56C-46-58-48-60-50-63z',
    106: 'M8-4C8-4 8-4 8-4C6-4 4-4 0-4C-4-4-6-4-8-4C-8-4-8-4-8-4z',
  },
  'even',
);
const newHeap = keys(
  {
    150: 'M92-150C92-150 91-150 90-150C50-150 24-150 0-150C-24-150-50-150-90-150C-91-150-92-150-92-150z',
    180: 'M92-150C92-146 91-142 90-138C50-136 24-116 0-110C-24-116-50-136-90-138C-91-142-92-146-92-150z',
  },
  'brake',
);

const GLASS = 'M-106-156H106C106-68 26-44 26 0C26 44 106 68 106 156H-106C-106 68-26 44-26 0C-26-44-106-68-106-156z';
const stream = { stroke: paint.yellow, width: 15 };
const [glass, , , , caps] = hourglass;

export const sandClock = lottieDocument({
  name: 'sand clock',
  stacks: { comp_0: streaks(paint.cream), comp_1: streaks(paint.amber), comp_2: grains },
  layers: [
    {
      name: 'clock',
      at: MIDDLE,
      turn: keys({ 104: 0, 116: -12, 140: 191, 151: 176, 160: 180 }, { 116: 'strong' }),
      scale: keys({ 104: 1, 116: [1.04, 0.95], 128: [0.93, 0.97], 142: [1.03, 0.98], 156: 1 }),
      items: [
        { d: GLASS, fill: glass!.fill },
        { items: [caps!], scale: 3.3 },
      ],
      rim: 'shared',
    },
    {
      name: 'sand',
      parent: 'clock',
      items: [
        { ...stream, d: 'M0-8V138', trim: [keys({ 100: 0, 116: 1 }, 'fall'), 1] },
        { ...stream, d: 'M0 8V-138', trim: [0, keys({ 137: 0, 152: 1 }, 'fall')] },
        ...[upperSand, lowerSand, newHeap].map((d) => ({ d, fill: paint.yellow })),
      ],
    },
    // The last streak runs when the clock is upside down, so these don't turn with it.
    { name: 'light streaks', plays: 'comp_0', at: [512, 0], scale: [-1, 1] },
    { name: 'dark streaks', plays: 'comp_1' },
    { name: 'grains', ...onClock, plays: 'comp_2' },
    {
      name: 'shine',
      parent: 'clock',
      items: [{ d: 'M-76-126Q-72-104-58-86M76 126Q72 104 58 86', stroke: paint.white, width: 11, opacity: 0.8 }],
    },
  ],
});

/*
 * Composes the banners' pictures as plain data from shared shapes and things. A scene has a size
 * and a list of things, each with a position and, where needed, a scale and a turn; what stands
 * later in the list lies on top. `pictures` holds the scenes looked up by name, while `artOf`
 * picks a wide scene with its background colours by banner id and theme.
 */
import { lines, type SceneData, sparkle } from '@/ui/drawings/scenes';
import { box, circle, paint, type Shape } from '@/ui/drawings/shapes';
import { card, coin, dog, dollarCoin, nativeCoin, row, sunCoin, wallet } from '@/ui/drawings/things';

/** Drawn at half size. The upper right corner stays free for the close button. */
const strip = { width: 240, height: 192 };
const square = { width: 240, height: 240 };
/** Drawn across a whole card, whose left two thirds hold the title. */
const across = { width: 734, height: 240 };

/**
 * Both shapes are drawn around the origin, so the `x` and `y` of a scene's entry place the badge's
 * centre. The disc comes first, or it would cover the sign.
 */
const badge = (fill: Shape['fill'], d: string): Shape[] => [
  { d: circle(0, 0, 30), fill },
  { d, stroke: paint.white, width: 8 },
];

/**
 * The amber triangle shares the corners (2, -10), (26, -10) and (-10, 44) with the yellow outline,
 * which keeps the shading inside the bolt. Move them in both paths. The strokes repeat the fill
 * and thicken each shape by 3 units all round.
 */
const bolt: Shape[] = [
  { d: 'M10-44L-26 8H-2L-10 44L26-10H2z', fill: paint.yellow, stroke: paint.yellow, width: 6 },
  { d: 'M2-10h24L-10 44z', fill: paint.amber, stroke: paint.amber, width: 6 },
];

/**
 * The parts are fitted by number. Pillars 22 wide at -46, 0 and 46 reach to ±57, just inside the
 * wall's ±58, and the base line lies at 56, where the wall ends (-20 + 76).
 */
const bank: Shape[] = [
  { d: box(-58, -20, 116, 76, 4), fill: paint.grey },
  { d: 'M-46-14v62M0-14v62M46-14v62', stroke: '#DDEBFF', width: 22 },
  { d: 'M-68-24L0-64L68-24z', fill: paint.sky, stroke: paint.sky, width: 14 },
  { d: 'M-68 56H68', stroke: paint.sky, width: 16 },
  { d: circle(0, -40, 9), fill: paint.white },
];

const euroCoin = coin(paint.amber, [{ d: 'M10-10a13 14 0 1 0 0 20M-15-4H3M-15 4H1', stroke: paint.white, width: 4.5 }]);

/**
 * The tail points down on the left, with its tip at (-42, 64). The chat picture passes a matrix
 * that negates x, which moves the tip to (42, 64) for the answering bubble.
 */
const bubble = (fill: Shape['fill'], transform?: string): Shape => ({
  d: 'M-40-44h80a26 26 0 0 1 26 26v36a26 26 0 0 1-26 26h-52l-30 20v-20a26 26 0 0 1-24-26v-36a26 26 0 0 1 26-26z',
  fill,
  transform,
});

const envelope: Shape[] = [
  { d: box(-112, -40, 224, 120, 18), fill: paint.cream },
  { d: 'M-104 72L-14 6a24 24 0 0 1 28 0L104 72z', fill: paint.amber, opacity: 0.35 },
];

const violetCard = card('accent', paint.ink);
/** For what lies behind: the sign of the front one is enough. */
const pinkCard = card(paint.pink, paint.red).slice(0, 4);

/**
 * The offsets grow with `scale`, so the pair keeps its arrangement at any size. For (118, 126,
 * 0.88) the pink card lands near (130, 87) at scale 0.79 and the violet one near (118, 147) at
 * 0.88. The pink one is listed first and so lies behind.
 */
const twoCards = (x: number, y: number, scale: number) => [
  { thing: pinkCard, x: x + 14 * scale, y: y - 44 * scale, scale: scale * 0.9, turn: 12 },
  { thing: violetCard, x, y: y + 24 * scale, scale, turn: -10 },
];

/**
 * `satisfies` checks each scene but keeps the exact keys, so a misspelt name fails to compile. A
 * strip at half size is 120 by 96, the room that `StripBanner` describes for its picture.
 */
export const pictures = {
  addressFormat: {
    ...strip,
    things: [
      { thing: row('wallet', paint.grey), x: 88, y: 56, scale: 0.6, turn: -7 },
      { thing: row('check', 'accent'), x: 116, y: 134, scale: 0.76, turn: -7 },
      lines('M172 62c16 2 24 12 24 24M184 78l12 11l10-13', paint.yellow, 7),
      sparkle(14, 112, 0.8),
    ],
  },
  w5: {
    ...strip,
    things: [
      { thing: dollarCoin, x: 92, y: 52, scale: 1.2, turn: -12 },
      { thing: wallet(paint.orange, paint.rust), x: 102, y: 114, scale: 1.06, turn: -6 },
      { thing: bolt, x: 186, y: 122, turn: 8 },
      sparkle(26, 52, 0.9),
    ],
  },
  solana: {
    ...strip,
    things: [
      { thing: sunCoin, x: 100, y: 92, scale: 2.1, turn: -10 },
      { thing: coin(paint.blue, dollarCoin.slice(2)), x: 174, y: 134, scale: 1.25, turn: 12 },
      sparkle(22, 38, 1, paint.mint),
      sparkle(32, 162, 0.7),
    ],
  },
  exchange: {
    ...strip,
    things: [
      { thing: dollarCoin, x: 66, y: 64, scale: 1.35, turn: -12 },
      { thing: nativeCoin, x: 164, y: 126, scale: 1.55, turn: 10 },
      lines('M124 34c22 2 36 12 42 30M152 58l15 9l7-16M100 162c-24-2-38-14-44-36M70 132l-15-9l-7 16', paint.white, 7),
    ],
  },
  iban: {
    ...strip,
    things: [
      { thing: bank, x: 100, y: 100, scale: 1.02, turn: -4 },
      { thing: euroCoin, x: 178, y: 134, scale: 1.15, turn: 12 },
      sparkle(24, 34, 0.9),
    ],
  },
  chat: {
    width: 224,
    height: 192,
    things: [
      {
        thing: [bubble('#F1F0FD'), { d: 'M-30 22V8M0 22V-6M30 22V-22', stroke: 'accent', width: 16 }],
        x: 84,
        y: 80,
        turn: -6,
      },
      {
        thing: [
          bubble(paint.mint, 'matrix(-1 0 0 1 0 0)'),
          { d: 'M-30 0h.1M0 0h.1M30 0h.1', stroke: paint.ink, width: 18 },
        ],
        x: 156,
        y: 134,
        scale: 0.58,
        turn: 8,
      },
      sparkle(186, 76, 0.9),
      sparkle(20, 164, 0.7, paint.pink),
    ],
  },
  cardOffer: {
    ...square,
    things: [...twoCards(118, 126, 0.88), sparkle(24, 44, 1.1), sparkle(208, 214, 0.9, paint.mint)],
  },
  cardAction: {
    ...square,
    things: [
      { thing: violetCard, x: 116, y: 108, scale: 0.92, turn: -10 },
      { thing: nativeCoin, x: 186, y: 182, scale: 1.25, turn: 10 },
      sparkle(34, 206, 1),
    ],
  },
  cardIcon: { ...square, things: [{ thing: violetCard, x: 120, y: 120, scale: 1.08 }] },
  dogs: {
    ...square,
    things: [
      { thing: card(paint.ink, paint.grey).slice(0, 4), x: 104, y: 108, scale: 0.84, turn: -14 },
      { thing: dog, x: 146, y: 160, scale: 1.12, turn: 8 },
      sparkle(30, 208, 1),
    ],
  },
} satisfies Record<string, SceneData>;

/** What fills a banner of the card service that brings no picture. */
export interface Art {
  scene: SceneData;
  /** From left to right. */
  colours: readonly [string, string];
  /**
   * Set only for the pale colours that `artOf` returns in a light theme; the other arts leave it
   * undefined.
   */
  isLight?: boolean;
}

/**
 * The cards are placed around x = 604, right of the title's two thirds, which end near 489 of 734.
 */
const cardArt: Art = {
  colours: ['#211D4F', '#4A41B8'],
  scene: {
    ...across,
    things: [...twoCards(604, 126, 0.82), sparkle(470, 196, 1.1), sparkle(706, 204, 0.8, paint.mint)],
  },
};

const issueArt: Art = {
  colours: ['#0F3B4A', '#1C7F80'],
  scene: {
    ...across,
    things: [
      { thing: violetCard, x: 596, y: 110, scale: 0.92, turn: -8 },
      { thing: badge('accentGreen', 'M-14 0h28M0-14v28'), x: 516, y: 178, scale: 1.15 },
      sparkle(688, 202, 1.1),
    ],
  },
};

/**
 * The envelope follows the card in the list and covers its lower part, so the card seems to stick
 * out of it. Both themes share this scene, and only the colours behind it differ.
 */
const inTheMail: SceneData = {
  ...across,
  things: [
    { thing: violetCard, x: 600, y: 92, scale: 0.8, turn: -8 },
    { thing: envelope, x: 604, y: 142, scale: 0.86, turn: 4 },
    lines('M438 150h44M458 182h24', 'accentDisabled'),
    sparkle(706, 38, 1),
  ],
};

/**
 * Ids without a picture of their own fall back to `cardArt`. Only 103, 104 and 105 depend on the
 * theme: 104 gives pale colours with `isLight` in a light theme and greys in a dark one, while 102
 * gives `issueArt` in both.
 */
export function artOf(id: number, isLightTheme: boolean): Art {
  if (id === 102) return issueArt;
  if (![103, 104, 105].includes(id)) return cardArt;
  return isLightTheme
    ? { scene: inTheMail, colours: ['#F1F0FD', '#DCDAF8'], isLight: true }
    : { scene: inTheMail, colours: ['#232326', '#45454D'] };
}

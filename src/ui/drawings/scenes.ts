/*
 * Holds the still pictures as data: a canvas size and a list of placed things for each name. Scene
 * looks a name up here and draws the list in order, so what comes later lies in front. Small
 * helpers make the discs, loose lines and sparkles that many scenes share, and protect() makes
 * three scenes that differ in one sign. Coordinates are units of the scene's own canvas, not
 * pixels, so a scene can be drawn at any size.
 */
import { circle, paint, type Shape } from './shapes';
import * as things from './things';

/**
 * A thing's own point 0 0 lands at x y. It is scaled first, then turned, then moved, so neither
 * scale nor turn shifts its middle: a coin of radius 30 at scale 1.1 becomes a disc of radius 33
 * around x y.
 */
interface Placed {
  /**
   * Often an array that several scenes share, such as the shield, so it must not be changed in
   * place.
   */
  thing: readonly Shape[];
  x: number;
  y: number;
  /**
   * 1 when absent. The white rim is divided by it and so stays equally wide: at 0.5 its stroke is
   * 20, drawn as 10, of which 5 lie outside the edge. The thing's own lines do grow and shrink
   * with it.
   */
  scale?: number;
  /** In degrees, clockwise. */
  turn?: number;
  /** Without the white rim that lifts a thing off what lies behind it. */
  isFlat?: boolean;
}

/**
 * Also the form in which a feature hands its own scene to Drawing. Width and height give the
 * proportions: 358 by 389 drawn 179 wide is 194.5 high.
 */
export interface SceneData {
  width: number;
  height: number;
  /**
   * From back to front. The disc comes first where there is one, or it would tint what it should
   * lie behind.
   */
  things: readonly Placed[];
}

/**
 * Sizes to spread into a scene. A scene with another height has to name it after the spread, as
 * `height: 358` does; before it, 389 would win.
 */
const tall = { width: 358, height: 389 };
const wide = { width: 358, height: 258 };
const square = { width: 140, height: 140 };

/** A pale disc that gathers the things before it. */
const disc = (x: number, y: number, r: number): Placed => ({
  thing: [{ d: circle(0, 0, r), fill: 'accentDisabled', opacity: 0.25 }],
  x,
  y,
  isFlat: true,
});
/**
 * Strokes drawn straight in the scene's coordinates, as the place is 0 0. One path has one colour
 * and one width, so a second colour takes a second call. They get no rim.
 */
export const lines = (d: string, stroke: Shape['stroke'] = 'accentDisabled', width = 8): Placed => ({
  thing: [{ d, stroke, width }],
  x: 0,
  y: 0,
  isFlat: true,
});
/**
 * The star reaches 14 units from its middle, so a scale of 1.3 makes that 18.2. `scale` stands
 * before `fill`: another colour at normal size still needs the 1.
 */
export const sparkle = (x: number, y: number, scale = 1, fill: Shape['fill'] = paint.yellow): Placed => ({
  thing: things.sparkle(fill),
  x,
  y,
  scale,
  isFlat: true,
});

/**
 * Evaluated as the module loads, so disc, lines and sparkle, being constants, must stand above it.
 * protect() may stand below, because function declarations are hoisted. `satisfies` checks each
 * scene and still keeps the exact names, which a type annotation with Record<string, SceneData>
 * would widen to any string.
 */
export const scenes = {
  protected: {
    ...tall,
    things: [
      disc(179, 196, 158),
      { thing: things.sunCoin, x: 56, y: 146, scale: 1.1, turn: -10 },
      { thing: things.dollarCoin, x: 300, y: 128, scale: 1.25, turn: 12 },
      { thing: things.shield, x: 179, y: 200, scale: 1.2 },
      { thing: things.nativeCoin, x: 82, y: 296, scale: 1.4, turn: -14 },
      sparkle(86, 64, 1.3),
      sparkle(286, 274, 1, paint.pink),
      sparkle(314, 204, 0.8, paint.mint),
    ],
  },
  card: {
    ...tall,
    things: [
      disc(179, 196, 158),
      { thing: things.card(paint.pink, paint.red).slice(0, 4), x: 190, y: 138, scale: 1.06, turn: 12 },
      { thing: things.card('accent', paint.ink), x: 172, y: 226, scale: 1.2, turn: -10 },
      { thing: things.nativeCoin, x: 300, y: 322, scale: 1.25, turn: 10 },
      sparkle(48, 108, 1.2),
      sparkle(112, 350, 1, paint.mint),
    ],
  },
  fast: {
    ...tall,
    things: [
      disc(179, 196, 158),
      lines('M70 318L104 284M112 344l24-24M46 264l20-20'),
      { thing: things.cloud, x: 74, y: 108 },
      { thing: things.cloud, x: 284, y: 318, scale: 1.1 },
      { thing: things.rocket, x: 190, y: 182, scale: 1.45, turn: 42 },
      { thing: things.nativeCoin, x: 62, y: 214, scale: 0.85, turn: -16 },
      { thing: things.dollarCoin, x: 308, y: 238, scale: 0.85, turn: 10 },
      sparkle(106, 52, 1.1),
      sparkle(326, 176, 1, paint.pink),
    ],
  },
  backup: {
    ...tall,
    things: [
      disc(179, 196, 158),
      { thing: things.paper, x: 166, y: 196, scale: 1.14, turn: -5 },
      { thing: things.quill, x: 282, y: 246, scale: 1.25, turn: 38 },
      sparkle(304, 74, 1.2),
      sparkle(36, 122, 1, paint.pink),
      sparkle(46, 326, 0.9, paint.mint),
    ],
  },
  face: { ...tall, things: protect('face') },
  fingerprint: { ...tall, things: protect('fingerprint') },
  passcode: { ...tall, things: protect('passcode') },
  hardwareWallet: {
    ...tall,
    things: [
      disc(179, 196, 158),
      { thing: things.phone('wallet'), x: 122, y: 190, turn: -8 },
      { thing: things.hardwareWallet, x: 252, y: 260, scale: 0.95, turn: -35 },
      lines('M226 128a40 40 0 0 1 40 40M226 98a70 70 0 0 1 70 70'),
      sparkle(54, 332, 1, paint.mint),
      sparkle(316, 92, 1),
    ],
  },
  ledgerByBluetooth: {
    ...tall,
    height: 358,
    things: [
      disc(179, 179, 164),
      { thing: things.phone('bluetooth'), x: 118, y: 168, turn: -8 },
      { thing: things.hardwareWallet, x: 256, y: 246, scale: 0.95, turn: -35 },
      lines('M218 112a40 40 0 0 1 40 40M218 82a70 70 0 0 1 70 70'),
      sparkle(44, 312, 1, paint.mint),
      sparkle(314, 62, 1),
    ],
  },
  ledgerByCable: {
    ...tall,
    height: 358,
    things: [
      disc(179, 179, 164),
      lines('M128 258l4 28c6 44 54 40 70-2l22-58', paint.grey, 10),
      { thing: things.phone('bluetooth'), x: 112, y: 150, scale: 0.92, turn: -8 },
      { thing: things.hardwareWallet, x: 250, y: 178, scale: 0.92, turn: -62 },
      lines('M190 62a30 30 0 0 1 26 30M194 36a56 56 0 0 1 48 54'),
      sparkle(40, 300, 1, paint.mint),
      sparkle(312, 280, 1),
    ],
  },
  contacts: {
    ...wide,
    things: [
      disc(179, 129, 124),
      { thing: things.row('contact', paint.pink), x: 152, y: 56, scale: 0.9 },
      { thing: things.row('contact', 'accent'), x: 196, y: 130, scale: 1.05 },
      { thing: things.row('contact', paint.green), x: 158, y: 206, scale: 0.9 },
      sparkle(318, 52, 1.1),
    ],
  },
  history: {
    ...wide,
    things: [
      disc(179, 129, 124),
      { thing: things.row('arrowDown', paint.green), x: 152, y: 56, scale: 0.9 },
      { thing: things.row('arrowUp', 'accent'), x: 196, y: 130, scale: 1.05 },
      { thing: things.row('swap', paint.orange), x: 158, y: 206, scale: 0.9 },
      sparkle(318, 52, 1.1),
    ],
  },
  extensions: {
    ...tall,
    height: 326,
    things: [
      disc(179, 163, 146),
      { thing: things.tile('swap', 'accent'), x: 120, y: 108, turn: -6 },
      { thing: things.tile('star', paint.amber), x: 242, y: 92, turn: 10 },
      { thing: things.tile('chat', paint.green), x: 116, y: 226, turn: 4 },
      lines(
        'M192 194a20 20 0 0 1 20-20M258 174a20 20 0 0 1 20 20M278 240a20 20 0 0 1-20 20M212 260a20 20 0 0 1-20-20M235 201v32M219 217h32',
        'accent',
      ),
      sparkle(36, 86, 1.1, paint.pink),
      sparkle(320, 172, 1),
      sparkle(296, 292, 0.8, paint.mint),
    ],
  },
  connections: {
    ...tall,
    height: 326,
    things: [
      disc(179, 163, 146),
      lines('M100 200c-30 18-44 40-30 62M262 124c30-18 44-40 28-62', 'accentDisabled', 12),
      lines('M170 104l-8-18M204 220l8 18', paint.amber),
      { thing: things.plug, x: 122, y: 190, turn: -26 },
      { thing: things.socket, x: 238, y: 134, turn: -26 },
      { thing: things.tile('wallet', paint.blue), x: 82, y: 278, scale: 0.62, turn: -10 },
      { thing: things.tile('browser', paint.orange), x: 280, y: 46, scale: 0.62, turn: 10 },
      sparkle(58, 84, 1.2),
      sparkle(296, 246, 1, paint.pink),
    ],
  },
  camera: {
    ...tall,
    height: 326,
    things: [
      disc(179, 163, 146),
      lines(
        'M66 92V70a16 16 0 0 1 16-16h22M254 54h22a16 16 0 0 1 16 16v22M292 236v22a16 16 0 0 1-16 16h-22M104 274H82a16 16 0 0 1-16-16v-22',
        'accent',
        10,
      ),
      { thing: things.camera, x: 179, y: 162, scale: 0.95 },
    ],
  },
  quill: { ...square, things: [{ thing: things.quill, x: 70, y: 70, scale: 0.9, turn: 38, isFlat: true }] },
  spam: {
    ...square,
    things: [
      disc(70, 70, 66),
      { thing: things.row('spam', paint.red), x: 66, y: 44, scale: 0.46, turn: -6 },
      { thing: things.shield, x: 76, y: 88, scale: 0.36 },
      sparkle(26, 96, 0.7, paint.mint),
    ],
  },
  w5: {
    width: 196,
    height: 108,
    things: [
      disc(98, 54, 53),
      { thing: things.wallet(paint.mist, paint.grey), x: 36, y: 62, scale: 0.42, turn: -8 },
      { thing: things.wallet('accent', '#3F38B4'), x: 134, y: 62, scale: 0.66, turn: 4 },
      { thing: things.dollarCoin, x: 170, y: 26, scale: 0.5, turn: 12 },
      lines('M48 28c10-14 28-14 40-2M88 15v11H77', paint.amber, 5),
      sparkle(76, 92, 0.6, paint.pink),
    ],
  },
} satisfies Record<string, SceneData>;

/**
 * Follows the table's keys: a scene that is added or renamed there changes this type, and a wrong
 * name fails to compile.
 */
export type SceneName = keyof typeof scenes;

/**
 * The sign must also be an icon name, as the phone draws it on its screen. The shield comes after
 * the phone to overlap its lower right corner: at half size it spans 228 to 308, while the phone
 * reaches to about 251.
 */
function protect(sign: 'face' | 'fingerprint' | 'passcode'): Placed[] {
  return [
    disc(179, 196, 158),
    { thing: things.phone(sign), x: 170, y: 194, scale: 1.12, turn: -6 },
    { thing: things.shield, x: 268, y: 282, scale: 0.5 },
    sparkle(44, 118, 1.2),
    sparkle(300, 110, 1, paint.pink),
    sparkle(52, 306, 0.9, paint.mint),
  ];
}

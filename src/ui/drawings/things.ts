/*
 * Builds the lists of flat shapes that scenes place, scale and turn. Things with one look are
 * constants; those whose sign or colours vary are functions. Within a list the order runs from
 * back to front, and Scene draws the rims of a whole thing before its shapes, so inner shapes get
 * no visible rim. Colours that name a theme entry follow the palette, while hex values stay the
 * same in each. Two shapes of one thing must differ in path, fill, stroke or transform, as these
 * make up their React key.
 */
import { type IconName, iconPaths } from '../icons/paths';
import { box, circle, paint, type Shape } from './shapes';

/** Things that scenes are put together from. Each stands around its own middle. */
export const coin = (fill: Shape['fill'], sign: Shape[]): Shape[] => [
  { d: circle(0, 0, 30), fill },
  { d: circle(0, 0, 23.5), stroke: paint.white, width: 2, opacity: 0.4 },
  ...sign,
];

/**
 * The sign has to stay inside the ring, whose inner edge is at 22.5. Its farthest end, 11 14, is
 * about 17.8 from the middle, and half the line's width adds 3.25.
 */
export const nativeCoin = coin('ton', [
  { d: 'M-7 14V-14h9.8a8 8 0 0 1 0 16H-7M2 2L11 14M-7 2H-13.4', stroke: paint.white, width: 6.5 },
]);

/**
 * One path with three parts: the curve, then a tick of 4.6 above and below it, which start where
 * the curve has its top and bottom.
 */
export const dollarCoin = coin('#1F9C76', [
  {
    d: 'M7.4-7.4C6-10.5 3.5-12.3 0-12.3C-4.2-12.3-7.4-9.8-7.4-6C-7.4 2.1 7.9-2.3 7.9 5.8C7.9 9.8 4.6 12.3.2 12.3C-3.9 12.3-6.7 10.3-7.9 7M0-12.3v-4.6M0 12.3v4.6',
    stroke: paint.white,
    width: 5.5,
  },
]);

/**
 * The rays start 13 from the middle, the slanted ones too, since 9.2 both ways is about 13. Round
 * ends bring them in to 11, which leaves a gap of 3 around the disc of radius 8.
 */
export const sunCoin = coin('#382370', [
  { d: circle(0, 0, 8), fill: '#2EF2A4' },
  {
    d: 'M13 0h3M-13 0h-3M0 13v3M0-13v-3M9.2 9.2l2.1 2.1M-9.2 9.2l-2.1 2.1M9.2-9.2l2.1-2.1M-9.2-9.2l-2.1-2.1',
    stroke: '#B78CFF',
    width: 4,
  },
]);

/** The quill of the app's mark, its point down. */
export const quill: Shape[] = [
  {
    d: 'M0-70C16-52 25-30 23-6C21 16 11 34 6 62a6 6 0 0 1-12 0C-11 34-21 16-23-6C-25-30-16-52 0-70z',
    fill: paint.yellow,
  },
  { d: 'M0-70C16-52 25-30 23-6C21 16 11 34 6 62a6 6 0 0 1-6 6z', fill: paint.amber },
  { d: 'M0-30v66M0 2l22-12M0 18l16-9', stroke: paint.white, width: 5 },
];

/**
 * The second shape repeats the right half of the first and closes along the middle, so a change to
 * the outline has to be made in both. The keyhole is a circle over a wedge; the wedge's stroke in
 * the same white rounds its corners.
 */
export const shield: Shape[] = [
  { d: 'M0-102c26 18 52 27 80 29v58c0 55-32 93-80 117c-48-24-80-62-80-117v-58c28-2 54-11 80-29z', fill: 'accent' },
  { d: 'M0-102c26 18 52 27 80 29v58c0 55-32 93-80 117z', fill: paint.ink, opacity: 0.22 },
  {
    d: 'M0-82c20 12 41 19 64 22v45c0 44-25 75-64 96c-39-21-64-52-64-96v-45c23-3 44-10 64-22z',
    stroke: paint.white,
    width: 4,
    opacity: 0.25,
  },
  { d: circle(0, -14, 19), fill: paint.white },
  { d: 'M-7-4h14l8 42h-30z', fill: paint.white, stroke: paint.white, width: 6 },
];

/**
 * The order counts outside too: the `card` scene takes the first four shapes, which are body,
 * shade, chip and chip lines, for its rear card. The ring is an arc that ends 0.1 beside its
 * start, because SVG leaves out an arc whose ends coincide.
 */
export const card = (fill: Shape['fill'], shade: Shape['fill']): Shape[] => [
  { d: box(-104, -64, 208, 128, 18), fill },
  { d: 'M104 4v42a18 18 0 0 1-18 18H-86a18 18 0 0 1-18-18v-6c60 14 150 12 208-36z', fill: shade, opacity: 0.35 },
  { d: box(-84, -30, 38, 30, 7), fill: paint.yellow },
  { d: 'M-84-15h38M-65-30v30', stroke: paint.amber, width: 3 },
  { d: 'M-82 36h22M-46 36h22M-10 36h22', stroke: paint.white, width: 9 },
  { d: 'M62 38m0-14a14 14 0 1 0 .1 0', stroke: paint.white, width: 6 },
  { d: 'M66 42l16 16', stroke: paint.yellow, width: 9 },
];

/**
 * Points up; a scene turns it. The flames and fins come before the body so that it hides their
 * inner ends: the flames start at 34 and the body reaches down to 38.
 */
export const rocket: Shape[] = [
  { d: 'M-20 34h40c0 20-8 38-20 52c-12-14-20-32-20-52z', fill: paint.amber },
  { d: 'M-10 34h20c0 12-4 24-10 32c-6-8-10-20-10-32z', fill: paint.yellow },
  { d: 'M-36-14l-32 32c-4 4-6 10-6 16v20l40-20zM36-14l32 32c4 4 6 10 6 16v20L34 34z', fill: paint.red },
  { d: 'M0-90c28 20 42 48 42 80c0 18-4 34-10 48h-64c-6-14-10-30-10-48c0-32 14-60 42-80z', fill: paint.mist },
  { d: 'M0-90c28 20 42 48 42 80c0 18-4 34-10 48H0z', fill: paint.grey, opacity: 0.4 },
  { d: 'M0-90c14 10 24 22 32 36h-64c8-14 18-26 32-36z', fill: paint.red },
  { d: circle(0, -18, 22), fill: paint.white },
  { d: circle(0, -18, 15), fill: 'accent' },
];

export const cloud: Shape[] = [
  { d: 'M-46 24a20 20 0 0 1-2-40a28 28 0 0 1 52-10a22 22 0 0 1 32 14a18 18 0 0 1 10 36z', fill: '#DDEBFF' },
  { d: 'M54-6a18 18 0 0 1-8 30h-92a20 20 0 0 1-18-14c40 10 90 8 118-16z', fill: paint.sky, opacity: 0.45 },
];

/**
 * The heights of the six rows, 24 apart, shared by the dots and the bars so that they stay level.
 */
const words = [-58, -34, -10, 14, 38, 62];
/**
 * The rear sheet is the same box turned by 7 degrees. A dot is a line of 0.01 whose round ends
 * make it 10 wide. The bars take their lengths by row: the sixth at the right has none and falls
 * back to 12. The left list has no fallback, so a seventh row needs a length there, or "undefined"
 * ends up in the path.
 */
export const paper: Shape[] = [
  { d: box(-88, -112, 176, 224, 20), fill: 'accentDisabled', transform: 'rotate(7)' },
  { d: box(-88, -112, 176, 224, 20), fill: paint.white, stroke: '#DCDAF8', width: 2.5 },
  { d: 'M-64-84h56', stroke: 'accent', width: 12 },
  { d: words.map((y) => `M-64 ${y}h.01M10 ${y}h.01`).join(''), stroke: 'accentDisabled', width: 10 },
  {
    d: words
      .map((y, row) => `M-48 ${y}h${[30, 38, 24, 34, 28, 36][row]}M26 ${y}h${[36, 26, 34, 22, 30][row] ?? 12}`)
      .join(''),
    stroke: paint.mist,
    width: 9,
  },
];

/**
 * The head covers the shaft's upper end, which starts at 6 while the head reaches down to 10. The
 * hole is a white disc, not a cut, so it stays white on any ground.
 */
export const key: Shape[] = [
  { d: 'M0 6v74M0 50h24M0 74h18', stroke: paint.amber, width: 18 },
  { d: circle(0, -34, 44), fill: paint.yellow },
  { d: 'M0-78a44 44 0 0 1 0 88z', fill: paint.amber },
  { d: circle(0, -42, 16), fill: paint.white },
];

/**
 * The back part starts 12 above the body, and only that strip shows. The clasp ends flush with the
 * body's right edge at 60, and its button shares its middle line, at 9.
 */
export const wallet = (fill: Shape['fill'], shade: Shape['fill']): Shape[] => [
  { d: box(-56, -46, 92, 40, 12), fill: shade },
  { d: box(-60, -34, 120, 84, 16), fill },
  { d: 'M60-4v26H36a13 13 0 0 1 0-26z', fill: shade },
  { d: circle(38, 9, 5), fill: paint.white },
];

export const check: Shape[] = [
  { d: circle(0, 0, 60), fill: 'accentGreen' },
  { d: 'M0-60a60 60 0 0 1 0 120z', fill: paint.ink, opacity: 0.12 },
  { d: 'M-27 2l19 19 36-39', stroke: paint.white, width: 15 },
];

/**
 * Y grows downwards: the mouth's control points lie 16 above its ends, which bends it into a
 * frown.
 */
export const sadFace: Shape[] = [
  { d: circle(0, 0, 60), fill: paint.yellow },
  { d: 'M12-59a60 60 0 0 1-30 116c44-8 64-66 30-116z', fill: paint.amber },
  { d: 'M-22-16v8M22-16v8', stroke: paint.ink, width: 12 },
  { d: 'M-22 32c10-16 34-16 44 0', stroke: paint.ink, width: 9 },
];

/**
 * The caps come last to hide the ends of the glass: at 52 with a width of 15 they begin at 44.5,
 * and the glass ends at 46.
 */
export const hourglass: Shape[] = [
  { d: 'M-30-46h60c0 26-20 32-20 46s20 20 20 46h-60c0-26 20-32 20-46s-20-20-20-46z', fill: '#DDEBFF' },
  { d: 'M-23-26h46c-5 13-16 18-20 26h-6c-4-8-15-13-20-26z', fill: paint.yellow },
  { d: 'M0-2v34', stroke: paint.yellow, width: 4 },
  { d: 'M-27 46c2-14 14-21 27-25c13 4 25 11 27 25z', fill: paint.yellow },
  { d: 'M-36-52h72M-36 52h72', stroke: 'accent', width: 15 },
];

/**
 * The frame is 11 wide on all sides. The sign's point 12 12 lands at 0 -4, as 12 times 3.5 is 42,
 * and its line becomes 7 wide. Rim reads the number out of `scale(...)` to even out its own width,
 * so a transform here may hold just one number in it.
 */
export const phone = (sign: IconName): Shape[] => [
  { d: box(-72, -128, 144, 256, 30), fill: paint.ink },
  { d: box(-61, -117, 122, 234, 20), fill: '#F1F0FD' },
  { d: 'M-14-104h28', stroke: paint.ink, width: 8 },
  { d: iconPaths[sign], stroke: 'accent', width: 2, transform: 'translate(-42 -46) scale(3.5)' },
  { d: 'M-22 90h44', stroke: 'accentDisabled', width: 10 },
];

export const hardwareWallet: Shape[] = [
  { d: box(-82, -42, 164, 84, 26), fill: paint.ink },
  { d: box(-64, -24, 92, 48, 10), fill: paint.sky },
  { d: 'M-46 0h10M-16 0h26', stroke: paint.ink, width: 10 },
  { d: circle(54, 0, 13), fill: paint.grey },
];

/**
 * The upper box goes 24 deep behind the body, so 16 of it show. The lens is two discs around 0 10,
 * with a glint off its middle.
 */
export const camera: Shape[] = [
  { d: box(-34, -62, 68, 40, 14), fill: paint.ink },
  { d: box(-84, -46, 168, 112, 24), fill: 'accent' },
  { d: 'M84-22v64a24 24 0 0 1-24 24H-60a24 24 0 0 1-24-24v-8z', fill: paint.ink, opacity: 0.18 },
  { d: circle(0, 10, 38), fill: paint.white },
  { d: circle(0, 10, 28), fill: paint.ink },
  { d: circle(-9, 1, 8), fill: paint.sky },
  { d: circle(58, -22, 7), fill: paint.yellow },
];

/** A row of a list: a disc with a sign, and two lines. */
export const row = (sign: IconName, fill: Shape['fill']): Shape[] => [
  { d: box(-120, -32, 240, 64, 20), fill: '#F1F0FD' },
  { d: circle(-86, 0, 20), fill },
  { d: iconPaths[sign], stroke: paint.white, width: 2.2, transform: 'translate(-98 -12)' },
  { d: 'M-50-9h62', stroke: paint.grey, width: 9 },
  { d: 'M-50 11h98', stroke: '#C9C6F3', width: 9 },
];

/** A web app's icon. */
export const tile = (sign: IconName, fill: Shape['fill']): Shape[] => [
  { d: box(-48, -48, 96, 96, 26), fill },
  { d: 'M48-10v32a26 26 0 0 1-26 26h-44a26 26 0 0 1-26-20c40 6 76-8 96-38z', fill: paint.ink, opacity: 0.14 },
  { d: iconPaths[sign], stroke: paint.white, width: 2.2, transform: 'translate(-27.6 -27.6) scale(2.3)' },
];

/** Points to the right. */
export const plug: Shape[] = [
  { d: 'M20-16h30M20 16h30', stroke: paint.amber, width: 12 },
  { d: 'M26-38v76H0a38 38 0 0 1 0-76z', fill: 'accent', stroke: 'accent', width: 8 },
  { d: 'M30 0v36a6 6 0 0 1-6 6H0A42 42 0 0 1-42 0z', fill: paint.ink, opacity: 0.2 },
];

/** Is open to the left. */
export const socket: Shape[] = [
  { d: 'M-26-38v76H0a38 38 0 0 0 0-76z', fill: paint.mint, stroke: paint.mint, width: 8 },
  { d: 'M-30 0v36a6 6 0 0 0 6 6H0A42 42 0 0 0 42 0z', fill: paint.pine, opacity: 0.3 },
  { d: 'M-16-16h10M-16 16h10', stroke: paint.ink, width: 11 },
];

/** A puppy's head with one dark ear. */
export const dog: Shape[] = [
  { d: 'M0-50c30 0 48 20 50 50c2 32-20 52-50 52S-52 32-50 0c2-30 20-50 50-50z', fill: paint.cream },
  { d: 'M8-8c0-14 8-22 18-22s18 10 18 24s-8 20-18 20S8 6 8-8z', fill: paint.amber },
  { d: 'M-26-48c-22-6-42 12-46 42c-2 16 12 24 22 12c10-12 18-34 24-54z', fill: paint.rust },
  { d: 'M26-48c22-6 42 12 46 42c2 16-12 24-22 12C40-6 32-28 26-48z', fill: paint.ink },
  { d: 'M-9 32h18v10a9 9 0 0 1-18 0z', fill: paint.red },
  { d: 'M-22-9v5M23-9v5', stroke: paint.ink, width: 11 },
  { d: 'M-8 12H8L0 20z', fill: paint.ink, stroke: paint.ink, width: 8 },
  { d: 'M-17 28c5 7 14 6 17-3c3 9 12 10 17 3', stroke: paint.ink, width: 4.5 },
];

/**
 * A star with four points and edges that bend inwards, 14 from the middle to each point.
 */
export const sparkle = (fill: Shape['fill']): Shape[] => [
  { d: 'M0-14c2 9 5 12 14 14c-9 2-12 5-14 14c-2-9-5-12-14-14c9-2 12-5 14-14z', fill },
];

/*
 * Draws SVG icons and banners from the app's avatar files, on request and without storing them.
 * `figure` places an avatar, small helpers give the shapes around it, and `svg` joins the parts
 * into a reply. Parts are painted in the order of their list, so later ones cover earlier ones.
 * Other files get the addresses from `iconPath` and `bannerPath`, which have to match the routes
 * at the end.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { Refusal, Reply, service } from '../service';

const avatars = new URL('../../assets/avatars/', import.meta.url);

/** One of the app's avatars on its grid of 128, with its middle at a point. */
function figure(name: string, x: number, y: number, scale: number, turn = 0): string {
  // The first `<svg` is the root tag. Its fixed size makes the drawing 128 units wide wherever it
  // is nested, which the shift by 64 below relies on.
  const drawing = readFileSync(new URL(`${name}.svg`, avatars), 'utf8').replace(
    '<svg',
    '<svg width="128" height="128"',
  );
  // Transforms work from right to left: the middle goes to the origin first, so that the turn and
  // the scale happen around it, and then to the point. The planet at 520 with scale 2.7 is 345.6
  // wide and runs from 347.2 to 692.8, past the banner's right edge at 640.
  return `<g transform="translate(${x} ${y}) rotate(${turn}) scale(${scale}) translate(-64 -64)">${drawing}</g>`;
}

/**
 * Drawn around its own origin and reaching 14 units each way, so the point given is its middle.
 */
const sparkle = (x: number, y: number, scale: number, fill = '#FFFFFF') =>
  `<path transform="translate(${x} ${y}) scale(${scale})" fill="${fill}" d="M0-14c2 9 5 12 14 14c-9 2-12 5-14 14c-2-9-5-12-14-14c9-2 12-5 14-14z"/>`;

const cloud = (x: number, y: number, scale: number) =>
  `<path transform="translate(${x} ${y}) scale(${scale})" fill="#FFFFFF" opacity=".85" d="M-46 24a20 20 0 0 1-2-40a28 28 0 0 1 52-10a22 22 0 0 1 32 14a18 18 0 0 1 10 36z"/>`;

/**
 * Has the size of a banner. An icon uses it too, and shows just the 256 by 256 that its view box
 * takes in.
 */
const ground = (fill: string) => `<rect width="640" height="320" fill="${fill}"/>`;
const disc = (x: number, y: number, r: number, fill: string) => `<circle cx="${x}" cy="${y}" r="${r}" fill="${fill}"/>`;
const area = (fill: string, d: string) => `<path fill="${fill}" d="${d}"/>`;
/**
 * One curve of 80 units and eight more that mirror it, crest after trough, make 720. A row has to
 * start between -80 and 0 to cover all 640; the path then closes along the bottom edge.
 */
const waves = (fill: string, x: number, y: number) => area(fill, `M${x} ${y}q40-22 80 0${'t80 0'.repeat(8)}V320H${x}z`);

/** On 640 by 320. The wallet writes over their lower left, so that stays calm and dark. */
const banners = new Map<string, () => string[]>(
  Object.entries({
    // A function and not finished text, so the avatar files are read when the banner is asked for.
    space: () => [
      ground('#2B2A4C'),
      disc(520, 110, 260, '#373470'),
      disc(520, 110, 170, '#463FA6'),
      disc(520, 110, 96, '#564CE2'),
      '<path d="M40 170C150 170 230 150 290 118" fill="none" stroke="#AAA5F0" stroke-width="6" stroke-linecap="round" stroke-dasharray="1 18"/>',
      figure('planet', 520, 108, 2.7),
      figure('rocket', 322, 92, 1.7, 20),
      sparkle(70, 60, 1.1, '#FFC93F'),
      sparkle(180, 96, 0.6),
      sparkle(226, 36, 0.8, '#FF94B4'),
      sparkle(604, 226, 0.9, '#6FD9BE'),
      sparkle(420, 28, 0.5),
    ],
    // The boat stands between two rows of waves: it covers the one behind, and those in front hide
    // its lower part.
    sea: () => [
      ground('#8CC5FF'),
      disc(400, 96, 92, '#B4D9FF'),
      disc(400, 96, 58, '#FFC93F'),
      cloud(96, 62, 0.9),
      cloud(330, 44, 0.55),
      figure('lighthouse', 540, 100, 2.1),
      area('#2B2A4C', 'M452 210c8-36 40-46 88-46s84 12 92 46z'),
      waves('#5B9BF7', -50, 172),
      figure('boat', 240, 128, 1.7, -6),
      waves('#3D7BF0', -10, 190),
      waves('#2F5FD0', -40, 240),
    ],
    // The two front hills come after the flowers and cover the ends of their stems; the bee and
    // the butterfly come last, on top of everything.
    garden: () => [
      ground('#FFDDB3'),
      disc(150, 150, 120, '#FFCB8F'),
      disc(150, 150, 76, '#FF8B3D'),
      cloud(300, 50, 0.6),
      area('#6FD9BE', 'M0 150c110-40 210 30 330 10s220-50 310-20v180H0z'),
      figure('sunflower', 530, 112, 2.3),
      figure('tulip', 408, 142, 1.6, -6),
      figure('mushroom', 300, 158, 1.1),
      area('#3FBF73', 'M0 176c130-20 260 22 380 12s180-16 260-2v134H0z'),
      area('#22915B', 'M0 216c160-30 380 40 640 10v94H0z'),
      figure('bee', 424, 48, 0.8, 14),
      figure('butterfly', 52, 58, 0.9, -16),
    ],
  }),
);

const tileColours = ['#DDEBFF', '#FFE9C9', '#D5F5EA', '#E4E1FD', '#FFE0EA'];

const svg = (width: number, height: number, parts: string[]) =>
  new Reply(
    200,
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${parts.join('')}</svg>`,
    { 'Content-Type': 'image/svg+xml' },
  );

export const iconPath = (avatar: string) => `/drawings/icons/${avatar}`;
export const bannerPath = (scene: string) => `/drawings/banners/${scene}`;

/** Icons and banners of web apps, made of the app's avatars. */
export const drawings = service({
  name: 'drawings',
  host: 'service',
  state: () => null,
  routes: {
    'GET /drawings/icons/:name': ({ parameters: { name = '' } }) => {
      // The name has to equal a file's name in the folder's own listing, so an unknown one gives
      // 404 before `figure` tries to read it.
      if (!readdirSync(avatars).includes(`${name}.svg`)) throw new Refusal(404, 'There is no such icon');
      // Depends on the name alone, so an icon keeps its colour between calls. For `owl`, 3 + 111
      // is 114, and 114 % 5 picks the fifth colour.
      const colour = tileColours[(name.length + name.charCodeAt(0)) % tileColours.length]!;
      // At 2.2 the avatar's grid is 281.6 wide, so 12.8 units of it are cut off on each side.
      return svg(256, 256, [ground(colour), figure(name, 128, 128, 2.2)]);
    },
    'GET /drawings/banners/:name': ({ parameters: { name = '' } }) => {
      const draw = banners.get(name);
      if (!draw) throw new Refusal(404, 'There is no such banner');
      return svg(640, 320, draw());
    },
  },
});

import { paint, type Shape } from '../../drawings/shapes';
import { baseTheme } from '../../theme/palettes';
import { follow, type Moving, moves, type Point, property, rounded } from './keyframes';
import { outlines } from './outline';

export type Colour = NonNullable<Shape['fill']>;

/** Where a thing stands in what carries it. It turns and scales about its own origin. */
export interface Placing {
  at?: Moving<Point>;
  /** In degrees, clockwise. */
  turn?: Moving<number>;
  scale?: Moving<number | Point>;
  opacity?: Moving<number>;
}

/** A `Shape` of the still drawings, in which everything may move. */
interface MovingShape extends Placing {
  d: Moving<string>;
  fill?: Moving<Colour>;
  stroke?: Moving<Colour>;
  width?: Moving<number>;
  /** Only this stretch of the line shows, from 0 to 1. */
  trim?: readonly [start: Moving<number>, end: Moving<number>];
}

interface Group extends Placing {
  /** Back to front. */
  items: readonly Item[];
}

export type Item = MovingShape | Group;

const percent = (share: number) => rounded(share * 100);

/** A layer's transform has three axes, a group's two. */
export function transform({ at = [0, 0], turn = 0, scale = 1, opacity = 1 }: Placing, axes: 2 | 3) {
  return {
    o: property(opacity, percent),
    r: property(turn, rounded),
    p: property(at, (place) => [...place, 0].slice(0, axes).map(rounded)),
    a: property(0, () => [0, 0, 0].slice(0, axes)),
    s: property(scale, (by) => [...(typeof by === 'number' ? [by, by] : by), 1].slice(0, axes).map(percent)),
  };
}

/** One document serves both palettes, so a name of the palette stands for its light colour. */
function channels(colour: Colour): number[] {
  const hex = colour.startsWith('#') ? colour : baseTheme[colour as Exclude<Colour, `#${string}`>];
  return [...[1, 3, 5].map((start) => rounded(Number.parseInt(hex.slice(start, start + 2), 16) / 255)), 1];
}

// The phones' readers want `ty` before all other keys, and miss keys that the web's does without.
const item = (ty: string, nm: string, keys: object) => ({ ty, nm, ...keys, hd: false });
const still = (value: number) => property(value, rounded);

function paths(d: Moving<string>) {
  const stretches = follow(d, outlines);
  const first = moves(stretches) ? stretches.keyframes[0]!.value : stretches;
  return first.map((_, index) => item('sh', 'outline', { ks: property(stretches, (all) => all[index]) }));
}

const fill = (colour: Moving<Colour>) => item('fl', 'fill', { c: property(colour, channels), o: still(100), r: 1 });

const stroke = (colour: Moving<Colour>, width: Moving<number>) =>
  item('st', 'stroke', {
    c: property(colour, channels),
    o: still(100),
    w: property(width, rounded),
    lc: 2,
    lj: 2,
    ml: 4,
  });

const trim = ([start, end]: NonNullable<MovingShape['trim']>) =>
  item('tm', 'trim', { s: property(start, percent), e: property(end, percent), o: still(0), m: 1 });

function contents(shape: MovingShape): object[] {
  return [
    ...paths(shape.d),
    ...(shape.trim ? [trim(shape.trim)] : []),
    ...(shape.stroke ? [stroke(shape.stroke, shape.width ?? 1)] : []),
    ...(shape.fill ? [fill(shape.fill)] : []),
  ];
}

/** The format's groups, which it lists front to back. */
export function groups(items: readonly Item[]): object[] {
  return items
    .map((one) => {
      const placing = item('tr', 'transform', { ...transform(one, 2), sk: still(0), sa: still(0) });
      return item('gr', 'group', { it: [...('items' in one ? groups(one.items) : contents(one)), placing], bm: 0 });
    })
    .reverse();
}

/** The items once more, white and larger by `width` on each side. What is see-through lies inside, and needs none. */
export function whiteRim(items: readonly Item[], width: number): Item[] {
  return items
    .filter(({ opacity = 1 }) => opacity === 1 || moves(opacity))
    .map((one) => {
      const inside = width / (typeof one.scale === 'number' ? one.scale : 1);
      if ('items' in one) return { ...one, items: whiteRim(one.items, inside) };
      const wider = follow(one.width ?? 0, (own) => own + 2 * inside);
      return { ...one, fill: one.fill && paint.white, stroke: paint.white, width: wider };
    });
}

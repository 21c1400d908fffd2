export type Point = readonly [x: number, y: number];

/** The two handles of a Bézier curve of progress over time. */
const eases = {
  smooth: [0.4, 0, 0.5, 1],
  even: [0.25, 0.25, 0.75, 0.75],
  /** Starts at full speed and comes to rest. */
  brake: [0.15, 0.6, 0.4, 1],
  /** Starts from rest and arrives at full speed. */
  fall: [0.5, 0, 0.85, 0.55],
  strong: [0.66, 0, 0.34, 1],
  /** Goes past its goal and comes back. */
  overshoot: [0.3, 0.5, 0.4, 1.45],
} as const;

/** How a value gets from one keyframe to the next. With "hold" it waits, and jumps. */
export type Ease = keyof typeof eases | 'hold';

interface Keyframe<T> {
  frame: number;
  value: T;
  ease: Ease;
  /** For a place: how far from the straight line the way to the next keyframe is pulled. */
  bend?: Point;
}

export interface Keyframes<T> {
  keyframes: readonly Keyframe<T>[];
}

export type Moving<T> = T | Keyframes<T>;

export const moves = <T>(value: Moving<T>): value is Keyframes<T> =>
  typeof value === 'object' && value !== null && 'keyframes' in value;

type ByFrame<T> = Readonly<Record<number, T>>;

/** Values by frame. The ease is one for all, or given by the frame that it leaves; "smooth" where none is. */
export function keys<const T>(
  values: ByFrame<T>,
  ease: Ease | ByFrame<Ease> = 'smooth',
  bends: ByFrame<Point> = {},
): Keyframes<T> {
  const frames = Object.keys(values).map(Number);
  return {
    keyframes: frames
      .sort((a, b) => a - b)
      .map((frame) => ({
        frame,
        value: values[frame] as T,
        ease: typeof ease === 'string' ? ease : (ease[frame] ?? 'smooth'),
        bend: bends[frame],
      })),
  };
}

/** Takes the values in turn, one at each of the frames. */
export const inTurn = <const T>(frames: readonly number[], values: readonly T[], ease?: Ease): Keyframes<T> =>
  keys(Object.fromEntries(frames.map((frame, index) => [frame, values[index % values.length] as T])), ease);

/** The frames from `first` to `last`, `step` apart. */
export const every = (step: number, first: number, last: number): number[] =>
  Array.from({ length: Math.floor((last - first) / step) + 1 }, (_, index) => first + index * step);

/** The same motion once for each of the frames, counted from there. */
export const repeated = <T>(starts: readonly number[], { keyframes }: Keyframes<T>): Keyframes<T> => ({
  keyframes: starts.flatMap((start) => keyframes.map((key) => ({ ...key, frame: key.frame + start }))),
});

/** Something that moves in step with `source`. */
export const follow = <T, U>(source: Moving<T>, derive: (value: T) => U): Moving<U> =>
  moves(source) ? { keyframes: source.keyframes.map((key) => ({ ...key, value: derive(key.value) })) } : derive(source);

export const rounded = (value: number) => Math.round(value * 1000) / 1000;

/** A property as the format has it. Inside a keyframe, a single value stands in a list too. */
export function property<T>(source: Moving<T>, write: (value: T) => unknown) {
  if (!moves(source)) return { a: 0, k: write(source) };
  const k = source.keyframes.map(({ frame, value, ease, bend }, index) => {
    const next = source.keyframes[index + 1];
    const key = { t: rounded(frame), s: [write(value)].flat() };
    if (!next) return key;
    if (ease === 'hold') return { ...key, h: 1 };
    const [outX, outY, inX, inY] = eases[ease];
    const way = bend && tangents(value as Point, next.value as Point, bend);
    return { ...key, o: { x: outX, y: outY }, i: { x: inX, y: inY }, ...way };
  });
  return { a: 1, k };
}

function tangents([fromX, fromY]: Point, [toX, toY]: Point, [x, y]: Point) {
  const [thirdX, thirdY] = [(toX - fromX) / 3, (toY - fromY) / 3];
  return { to: [x + thirdX, y + thirdY, 0].map(rounded), ti: [x - thirdX, y - thirdY, 0].map(rounded) };
}

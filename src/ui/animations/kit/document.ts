import type { LottieAnimation, LottieLayer } from '../LottieAnimation';
import { rounded } from './keyframes';
import { groups, type Item, type Placing, transform, whiteRim } from './shapeItems';

type Frames = readonly [first: number, end: number];

/** A layer that neither draws `items` nor `plays` a stack only carries others. */
export interface Layer extends Placing {
  name: string;
  /** The name of the layer that it moves with. Opacity and frames aren't handed down. */
  parent?: string;
  /** Back to front. */
  items?: readonly Item[];
  /** When it is there; always, if absent. */
  frames?: Frames;
  /** A white rim: "shared" lies behind the whole picture, "own" right behind this layer. */
  rim?: 'shared' | 'own';
  /** The id of a stack. With `span`, those frames of the stack are stretched over the layer's own. */
  plays?: string;
  span?: Frames;
  /** The layer shows only where these items would. */
  matte?: readonly Item[];
}

interface Drawing {
  name: string;
  frames?: Frames;
  /** Stacks of layers that other layers play, by id. */
  stacks?: Readonly<Record<string, readonly Layer[]>>;
  /** Back to front. */
  layers: readonly Layer[];
}

const SIDE = 512;
const RIM = 13;

/** The outlines are worked out when a player first reads the document, so that importing one costs next to nothing. */
export function lottieDocument({ name, frames = [0, 180], stacks = {}, layers }: Drawing): LottieAnimation {
  const [ip, op] = frames;
  let assets: LottieAnimation['assets'] | undefined;
  let stack: LottieLayer[] | undefined;
  return {
    tgs: 1,
    v: '5.5.2',
    fr: 60,
    ip,
    op,
    w: SIDE,
    h: SIDE,
    nm: name,
    ddd: 0,
    get assets() {
      assets ??= Object.entries(stacks).map(([id, inner]) => ({ id, layers: writeStack(inner, op) }));
      return assets;
    },
    get layers() {
      stack ??= writeStack(layers, op);
      return stack;
    },
  };
}

function rimOf({ name, items = [], frames, opacity, scale }: Layer): Layer {
  const width = RIM / (typeof scale === 'number' ? scale : 1);
  return { name: `${name}, rim`, parent: name, items: whiteRim(items, width), frames, opacity };
}

function writeStack(layers: readonly Layer[], end: number): LottieLayer[] {
  const stack = [
    ...layers.filter(({ rim }) => rim === 'shared').map(rimOf),
    ...layers.flatMap((layer): Layer[] => [
      ...(layer.rim === 'own' ? [rimOf(layer)] : []),
      layer,
      ...(layer.matte ? [{ name: `${layer.name}, matte`, items: layer.matte, frames: layer.frames }] : []),
    ]),
  ].reverse();

  return stack.map((layer, index) => {
    const { name, parent, items, plays, matte, frames: [ip, op] = [0, end] } = layer;
    const [from, to] = layer.span ?? [ip, op];
    const stretch = (op - ip) / (to - from);
    const ty = plays ? 0 : items ? 4 : 3;
    return {
      ty,
      ddd: 0,
      ind: index + 1,
      nm: name,
      ...(parent && { parent: stack.findIndex((other) => other.name === parent) + 1 }),
      ...(matte && { tt: 1 }),
      ...(stack[index + 1]?.matte && { td: 1 }),
      sr: stretch,
      ks: transform(ty === 3 ? { ...layer, opacity: 0 } : layer, 3),
      ao: 0,
      ...(plays && { refId: plays, w: SIDE, h: SIDE }),
      ...(items && { shapes: groups(items) }),
      ip,
      op,
      st: rounded(ip - from * stretch),
      bm: 0,
    };
  });
}

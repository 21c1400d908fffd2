/*
 * Checks the structure of the animation documents without playing them. Each document's header is
 * compared with fixed values, then its layers and those of its assets are walked for broken parent
 * links and malformed values. Faults are gathered as readable strings and compared with an empty
 * list, so a failing run names the layers and what is wrong with them.
 */
import { expect, test } from 'vitest';
import { errorFace } from './errorFace';
import type { LottieAnimation, LottieLayer } from './LottieAnimation';
import { migrationFigure } from './migrationFigure';
import { sandClock } from './sandClock';
import { SupportedStickers } from './stickers/SupportedStickers';
import { successCheck } from './successCheck';
import { turningKey } from './turningKey';

/**
 * The first and last frame expected of each sticker. The order of the keys matters too, as one
 * test compares it with the order of the map.
 */
const stickerFrames = {
  veskar_hello: [5, 155],
  veskar_cry: [0, 180],
  veskar_dead: [0, 180],
  veskar_dunno: [0, 180],
  veskar_good: [5, 151],
  veskar_kiss: [0, 132],
  veskar_loading: [0, 137],
  veskar_lol: [0, 169],
  veskar_mad: [0, 180],
  veskar_money: [14, 193],
  veskar_not_bad: [0, 180],
  veskar_rude: [0, 180],
  veskar_stake: [0, 160],
};

const documents: [string, LottieAnimation, number[]][] = [
  ...[sandClock, errorFace, successCheck, turningKey, migrationFigure].map((one): (typeof documents)[0] => [
    one.nm,
    one,
    [0, 180],
  ]),
  ...Object.entries(stickerFrames).map(([key, frames]): (typeof documents)[0] => [
    key,
    SupportedStickers.get(key)!,
    frames,
  ]),
];

/**
 * Yields the value itself, then everything nested in it, depth first. There is no guard against
 * cycles, so it needs tree-shaped data.
 */
function* valuesIn(value: unknown): Generator<unknown> {
  yield value;
  if (typeof value === 'object' && value) for (const inner of Object.values(value)) yield* valuesIn(inner);
}

function faultsOfStack(layers: LottieLayer[]): string[] {
  return layers.flatMap((layer) => {
    // Parents are given by name.
    if (layers.find(({ nm }) => nm === layer.nm) !== layer) return `${layer.nm}: two of this name`;
    // Follows the parents upwards. The walk ends at a layer without a parent, or with `link`
    // undefined when no layer has the `ind` asked for.
    let link: LottieLayer | undefined = layer;
    for (let steps = 0; link?.parent !== undefined; steps++) {
      // A chain without a ring visits a layer at most once, so among 5 layers it takes at most 4
      // steps. Going past the number of layers means that the walk is circling.
      if (steps > layers.length) return `${layer.nm}: a ring of parents`;
      const { parent }: LottieLayer = link;
      link = layers.find(({ ind }) => ind === parent);
    }
    return link ? faultsOfLayer(layer) : `${layer.nm}: no such parent`;
  });
}

function faultsOfLayer(layer: LottieLayer): string[] {
  // A set, so a fault that occurs in many values of a layer is reported once.
  const faults = new Set<string>();
  for (const value of valuesIn(layer)) {
    if (typeof value !== 'object') {
      if (value === undefined || Number.isNaN(value)) faults.add('a value is missing');
      continue;
    }
    // Relies on objects keeping the order in which their keys were inserted.
    if ('ty' in value! && Object.keys(value)[0] !== 'ty') faults.add('the type is not first');
    const { a, k } = value as { a?: unknown; k: { t: number; s: { v?: unknown[] }[] }[] };
    // In Lottie, `a: 1` marks an animated property whose `k` is a list of keyframes; other objects
    // need none of the checks below.
    if (a !== 1) continue;
    // Equal times count as a fault as well: 0, 10, 10 fails, and 0, 10, 20 passes.
    if (k.some(({ t }, index) => index > 0 && t <= k[index - 1]!.t)) faults.add('keyframes do not ascend');
    // Only paths have a list of points in `v`. For other properties each length is undefined,
    // which makes a set of one and passes.
    if (new Set(k.map(({ s }) => s[0]?.v?.length)).size > 1) faults.add('a morph changes its number of points');
  }
  return [...faults].map((fault) => `${layer.nm}: ${fault}`);
}

test('the stickers stand in the order of their keys', () => {
  expect([...SupportedStickers.keys()]).toEqual(Object.keys(stickerFrames));
});

test.each(documents)('%s is a sound document', (_name, document, [ip, op]) => {
  // Whatever is not taken out here must match exactly, so an additional field at the top level
  // fails the test too.
  const { nm, assets, layers, ...header } = document;
  expect(header).toEqual({ tgs: 1, v: '5.5.2', fr: 60, ip, op, w: 512, h: 512, ddd: 0 });
  expect([layers, ...assets.map((asset) => asset.layers)].flatMap(faultsOfStack)).toEqual([]);
  // A layer of type 0 plays an asset, so its `refId` must be the id of one in the same document.
  // This looks at the top-level layers, not at those inside assets.
  for (const { refId } of layers.filter(({ ty }) => ty === 0)) expect(assets.map(({ id }) => id)).toContain(refId);
});

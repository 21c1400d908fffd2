/*
 * Gathers single animations and stickers in one list, each with its size and the eight frames to
 * look at. The single ones have their frames beside them, while a sticker's are looked up by its
 * key in a table of their own. The list is built once, when the module loads.
 */
import { errorFace } from '@/ui/animations/errorFace';
import type { LottieAnimation } from '@/ui/animations/LottieAnimation';
import { migrationFigure } from '@/ui/animations/migrationFigure';
import { sandClock } from '@/ui/animations/sandClock';
import { SupportedStickers } from '@/ui/animations/stickers/SupportedStickers';
import { successCheck } from '@/ui/animations/successCheck';
import { turningKey } from '@/ui/animations/turningKey';

interface Shown {
  source: LottieAnimation;
  /** As large as the app shows it. */
  size: number;
  /** The frames of eight key poses. */
  poses: readonly number[];
}

/**
 * Keys have to match those of `SupportedStickers`. Frames rise within each row.
 */
const stickerPoses: Readonly<Record<string, number[]>> = {
  veskar_hello: [5, 29, 39, 61, 68, 79, 122, 148],
  veskar_cry: [0, 14, 30, 39, 64, 99, 124, 140],
  veskar_dead: [0, 36, 48, 80, 102, 122, 158, 172],
  veskar_dunno: [0, 29, 45, 62, 85, 118, 154, 166],
  veskar_good: [5, 21, 40, 62, 86, 106, 123, 142],
  veskar_kiss: [0, 8, 30, 42, 56, 76, 93, 116],
  veskar_loading: [0, 8, 19, 32, 44, 64, 84, 115],
  veskar_lol: [0, 44, 52, 64, 90, 103, 138, 160],
  veskar_mad: [0, 10, 30, 43, 67, 98, 127, 160],
  veskar_money: [14, 24, 40, 58, 90, 114, 148, 182],
  veskar_not_bad: [0, 7, 56, 68, 78, 104, 138, 166],
  veskar_rude: [0, 44, 57, 70, 96, 116, 153, 170],
  veskar_stake: [0, 28, 56, 61, 74, 85, 116, 140],
};

/**
 * The stickers follow in the order of their collection, all at size 120. The `!` keeps the
 * compiler quiet about a key without a row, so a new sticker needs one above, or its `poses` is
 * undefined.
 */
export const animations: readonly Shown[] = [
  { source: sandClock, size: 140, poses: [0, 40, 81, 116, 126, 131, 140, 165] },
  { source: errorFace, size: 172, poses: [0, 19, 33, 54, 70, 97, 130, 162] },
  { source: successCheck, size: 192, poses: [0, 20, 36, 42, 95, 118, 132, 179] },
  { source: turningKey, size: 140, poses: [0, 22, 40, 60, 73, 110, 130, 154] },
  { source: migrationFigure, size: 140, poses: [0, 20, 38, 73, 91, 126, 144, 165] },
  ...[...SupportedStickers].map(([key, source]) => ({ source, size: 120, poses: stickerPoses[key]! })),
];

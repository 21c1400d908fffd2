import { FINDER, type QRMatrix } from './qrMatrix';

export const LOGO_SIZE = 46;

export interface QRLayout {
  matrix: QRMatrix;
  /** Pixels for each module. */
  dotSize: number;
  matrixCenter: number;
  /** Of the disc that stays free for the logo, in modules. */
  circleRadius: number;
}

export function layoutOf(matrix: QRMatrix, size: number): QRLayout {
  const dotSize = size / matrix.size;
  // In a smaller code the full disc would take more modules than the error correction makes up for.
  const discRadius = 36 * Math.min(1, size / 262);
  return { matrix, dotSize, matrixCenter: Math.floor(matrix.size / 2), circleRadius: Math.floor(discRadius / dotSize) };
}

/** All dark modules outside the finders and the disc. They overlap, so the path is filled "nonzero". */
export function dotsPath({ matrix, dotSize, matrixCenter, circleRadius }: QRLayout): string {
  // Half a pixel more closes the seams between neighbours.
  const side = dotSize + 0.5;
  const radius = (touches: boolean) => (touches ? 0 : dotSize / 2);
  const dots: string[] = [];
  for (let x = 0; x < matrix.size; x++) {
    for (let y = 0; y < matrix.size; y++) {
      const { top, right, bottom, left, current } = matrix.getNeighbors(x, y);
      if (!current || isCornerSquare(x, y, matrix.size)) continue;
      if (isPointInCircle(x, y, matrixCenter, matrixCenter, circleRadius)) continue;
      const radii = [
        radius(top || left),
        radius(bottom || left),
        radius(right || bottom),
        radius(top || right),
      ] as const;
      dots.push(getRectPath(x * dotSize, y * dotSize, side, side, ...radii));
    }
  }
  return dots.join(' ');
}

/** Three squares within each other in each of three corners. Filled "evenodd", they are a ring and its centre. */
export function addCornerFinderPatterns({ matrix, dotSize }: Pick<QRLayout, 'matrix' | 'dotSize'>): string {
  const finder = (x: number, y: number) =>
    [2.5, 1.5, 1].map((corner, inset) => {
      const side = (FINDER - 2 * inset) * dotSize;
      const r = corner * dotSize;
      return getRectPath((x + inset) * dotSize, (y + inset) * dotSize, side, side, r, r, r, r);
    });
  const far = matrix.size - FINDER;
  return [...finder(0, 0), ...finder(far, 0), ...finder(0, far)].join(' ');
}

const isPointInCircle = (px: number, py: number, cx: number, cy: number, r: number) =>
  (px - cx) ** 2 + (py - cy) ** 2 <= r ** 2;

const isCornerSquare = (x: number, y: number, size: number) =>
  (y <= FINDER && (x <= FINDER || x >= size - FINDER)) || (x <= FINDER && y >= size - FINDER);

/** The radii go clockwise from the top left corner. */
export function getRectPath(
  x: number,
  y: number,
  width: number,
  height: number,
  ...radii: [number, number, number, number]
) {
  const [r1, r2, r3, r4] = radii;
  const [right, bottom] = [x + width, y + height];
  const arc = (r: number, toX: number, toY: number) => `A ${pair(r, r)} 0 0 1 ${pair(toX, toY)}`;
  return [
    `M ${pair(x, y + r1)}`,
    arc(r1, x + r1, y),
    `L ${pair(right - r2, y)}`,
    arc(r2, right, y + r2),
    `L ${pair(right, bottom - r3)}`,
    arc(r3, right - r3, bottom),
    `L ${pair(x + r4, bottom)}`,
    arc(r4, x, bottom - r4),
    'Z',
  ].join(' ');
}

/** To a hundredth of a pixel: with every digit a code's path would be half a megabyte. */
const pair = (a: number, b: number) => `${Math.round(a * 100) / 100} ${Math.round(b * 100) / 100}`;

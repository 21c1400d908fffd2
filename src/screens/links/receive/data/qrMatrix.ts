import { encode } from 'uqr';

/** Modules on a side of a finder pattern. */
export const FINDER = 7;

/** The modules of a QR symbol. x is the column and y the row, from the top left corner. */
export class QRMatrix {
  readonly size: number;

  /** `bits` goes row by row, and is true for a dark module. */
  constructor(readonly bits: readonly boolean[]) {
    this.size = Math.sqrt(bits.length);
  }

  /** The finder patterns are drawn by themselves, and count as light here. */
  getPixel(x: number, y: number): boolean {
    const { size, bits } = this;
    if (x < 0 || y < 0 || x >= size || y >= size) return false;
    const isFinder = (y < FINDER && (x < FINDER || x >= size - FINDER)) || (x < FINDER && y >= size - FINDER);
    return !isFinder && !!bits[y * size + x];
  }

  /** The names are those of the mirrored symbol: on the screen `top` lies to the left, and `left` above. */
  getNeighbors(x: number, y: number) {
    return {
      top: this.getPixel(x - 1, y),
      right: this.getPixel(x, y + 1),
      bottom: this.getPixel(x + 1, y),
      left: this.getPixel(x, y - 1),
      current: this.getPixel(x, y),
    };
  }
}

const levels = { low: 'L', medium: 'M', quartile: 'Q', high: 'H' } as const;

/** Raises for the empty text, and for one that no version holds. */
export function createQRMatrix(text: string, errorCorrectionLevel: keyof typeof levels): QRMatrix {
  if (text === '') throw new Error('No text to encode');
  return new QRMatrix(encode(text, { ecc: levels[errorCorrectionLevel], border: 0 }).data.flat());
}

/** A whole number as `length` bytes, the highest first. Negative ones in two's complement. */
export const bigEndian = (value: number, length: number): Uint8Array => littleEndian(value, length).reverse();

export const littleEndian = (value: number, length: number): Uint8Array =>
  new Uint8Array(length).map((_, index) => Number((BigInt(value) >> BigInt(8 * index)) & 255n));

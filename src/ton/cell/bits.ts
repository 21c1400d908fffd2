/**
 * Bit fields inside byte arrays. Positions count bits from the first byte's highest bit.
 * All of it works by bytes and words: phones' engine compiles nothing, so a loop over single bits would be felt.
 */

const WORD = 48;

/** Reads up to 53 bits as an unsigned number. */
export function readNumber(bytes: Uint8Array, at: number, count: number): number {
  let index = at >>> 3;
  const head = 8 - (at & 7);
  const first = bytes[index]! & (0xff >> (8 - head));
  if (count <= head) return count === 0 ? 0 : first >> (head - count);

  let value = first;
  let left = count - head;
  for (; left >= 8; left -= 8) value = value * 256 + bytes[++index]!;
  return left === 0 ? value : value * (1 << left) + (bytes[index + 1]! >> (8 - left));
}

export function readBigint(bytes: Uint8Array, at: number, count: number): bigint {
  const head = count % WORD;
  let value = BigInt(readNumber(bytes, at, head));
  for (let done = head; done < count; done += WORD) {
    value = (value << 48n) | BigInt(readNumber(bytes, at + done, WORD));
  }
  return value;
}

/** Writes a non-negative number of up to 53 bits into bits that are still zero. */
export function writeNumber(bytes: Uint8Array, at: number, value: number, count: number): void {
  let end = at + count;
  let left = count;
  let rest = value;
  while (left > 0) {
    const room = end & 7 || 8;
    const take = Math.min(left, room);
    const span = 1 << take;
    const part = rest % span;
    bytes[(end - 1) >>> 3]! |= part << (8 - room);
    rest = (rest - part) / span;
    end -= take;
    left -= take;
  }
}

/** Writes the lowest `count` bits of a non-negative value into bits that are still zero. */
export function writeBigint(bytes: Uint8Array, at: number, value: bigint, count: number): void {
  let rest = value;
  let end = count;
  for (; end > WORD; end -= WORD) {
    writeNumber(bytes, at + end - WORD, Number(BigInt.asUintN(WORD, rest)), WORD);
    rest >>= 48n;
  }
  writeNumber(bytes, at, Number(rest), end);
}

/** Copies bits into a place whose bits are still zero. */
export function copyBits(from: Uint8Array, fromAt: number, to: Uint8Array, toAt: number, count: number): void {
  let source = fromAt;
  let target = toAt;
  let left = count;
  if ((target & 7) !== 0) {
    const head = Math.min(8 - (target & 7), left);
    to[target >>> 3]! |= readNumber(from, source, head) << (8 - (target & 7) - head);
    source += head;
    target += head;
    left -= head;
  }

  let index = source >>> 3;
  let into = target >>> 3;
  const shift = source & 7;
  if (shift === 0) {
    for (; left >= 8; left -= 8) to[into++] = from[index++]!;
  } else {
    for (; left >= 8; left -= 8) {
      to[into++] = (from[index]! << shift) | (from[index + 1]! >> (8 - shift));
      index++;
    }
  }
  if (left > 0) to[into]! |= readNumber(from, index * 8 + shift, left) << (8 - left);
}

/** Copies a cell's data, closed by a one bit and zeros when it ends inside a byte. Returns the number of bytes. */
export function copyClosed(bytes: Uint8Array, start: number, bits: number, to: Uint8Array, at: number): number {
  const count = (bits + 7) >>> 3;
  for (let i = 0; i < count; i++) to[at + i] = bytes[start + i]!;
  if ((bits & 7) !== 0) to[at + count - 1]! |= 0x80 >> (bits & 7);
  return count;
}

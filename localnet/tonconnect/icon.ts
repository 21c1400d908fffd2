/*
 * Computes a square icon pixel by pixel and packs it as a PNG: rows of colour bytes are compressed
 * into one chunk, between a header chunk and an end chunk.
 */
import { crc32, deflateSync } from 'node:zlib';

const SIZE = 180;

/** A white diamond with a hole, on violet that turns to pink. */
function pixel(x: number, y: number): number[] {
  const [across, down] = [x - SIZE / 2 + 0.5, y - SIZE / 2 + 0.5];
  // Signed distance in pixels to the nearer white edge, positive in the white. In the middle the
  // diamond gives about 40 and the hole about -15, so the smaller shows violet.
  const inside = Math.min((58 - Math.abs(across) - Math.abs(down)) / Math.SQRT2, Math.hypot(across, down) - 16);
  const white = Math.min(1, Math.max(0, inside + 0.5));
  const along = (x + y) / (2 * SIZE);
  return [110 + 130 * along, 70 + 10 * along, 240 - 80 * along].map((part) => Math.round(part + (255 - part) * white));
}

function chunk(name: string, data: Buffer): Buffer {
  const named = Buffer.concat([Buffer.from(name), data]);
  const whole = Buffer.alloc(named.length + 8);
  whole.writeUInt32BE(data.length);
  named.copy(whole, 4);
  // The checksum covers the name and the data, but not the length.
  whole.writeUInt32BE(crc32(named), named.length + 4);
  return whole;
}

/** The sample app's icon, as a PNG file. */
export function drawIcon(): Buffer {
  // The leading 0 is the row's PNG filter type, "none".
  const line = (y: number) => [0, ...Array.from({ length: SIZE }, (_, x) => pixel(x, y)).flat()];
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    chunk('IHDR', Buffer.from([0, 0, 0, SIZE, 0, 0, 0, SIZE, 8, 2, 0, 0, 0])),
    chunk('IDAT', deflateSync(Buffer.from(Array.from({ length: SIZE }, (_, y) => line(y)).flat()))),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}

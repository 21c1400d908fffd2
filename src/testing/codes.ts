import jsQR from 'jsqr';
import sharp from 'sharp';
import { createQRMatrix } from '@/screens/links/receive/data/qrMatrix';
import { addCornerFinderPatterns, dotsPath, LOGO_SIZE, layoutOf } from '@/screens/links/receive/data/qrPaths';

/** The text of the QR code in a picture file, if there is one. */
export async function readCode(picture: Buffer): Promise<string | undefined> {
  const { data, info } = await sharp(picture).ensureAlpha().raw().toBuffer({ resolveWithObject: true });
  return jsQR(new Uint8ClampedArray(data), info.width, info.height)?.data;
}

/** A code as the receive screen draws it on a display of double density, with a blot for its logo. In JPEG. */
export function drawCode(text: string, size = 262): Promise<Buffer> {
  const layout = layoutOf(createQRMatrix(text, 'medium'), size);
  const side = size + 32;
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${2 * side}" height="${2 * side}" viewBox="-16 -16 ${side} ${side}">
    <path d="${dotsPath(layout)}"/>
    <path d="${addCornerFinderPatterns(layout)}" fill-rule="evenodd"/>
    <circle cx="${size / 2}" cy="${size / 2}" r="${LOGO_SIZE / 2}" fill="#0098EA"/>
  </svg>`;
  return sharp(Buffer.from(svg)).flatten({ background: 'white' }).jpeg({ quality: 95 }).toBuffer();
}

import { readdir, readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import sharp from 'sharp';
import { root } from './run';

/**
 * Makes the pictures that ship with the app from the SVG drawings beside them: all, or those whose path holds one of the
 * given words, as in `npm run pictures avatars/fox`.
 */
const kinds = [
  // Three pixels for each unit of the largest size at which screens show them.
  { folder: 'avatars', width: 384, hasRim: true },
  { folder: 'logos', width: 240 },
  { folder: 'coins', width: 240 },
  { folder: 'devices', width: 240, hasRim: true },
];
const words = process.argv.slice(2);

for (const { folder, width, hasRim } of kinds) {
  const files = await readdir(join(root, 'assets', folder));
  for (const file of files.filter((file) => file.endsWith('.svg')).sort()) {
    const source = join('assets', folder, file);
    if (words.length > 0 && !words.some((word) => source.includes(word))) continue;
    const drawing = await readFile(join(root, source), 'utf8');
    const picture = await draw(hasRim ? withRim(drawing) : drawing, width);
    const target = source.replace(/svg$/, 'webp');
    await writeFile(join(root, target), picture);
    console.log(target, picture.length);
  }
}

async function draw(svg: string, width: number): Promise<Buffer> {
  const { width: across = width } = await sharp(Buffer.from(svg)).metadata();
  // Drawn at its final size: enlarging pixels would blur it.
  const density = (72 * width) / across;
  return sharp(Buffer.from(svg), { density }).resize(width).webp({ lossless: true, effort: 6 }).toBuffer();
}

/** Lays each shape once more under the drawing, white and 5 units larger. */
function withRim(svg: string): string {
  const inside = svg.slice(svg.indexOf('>') + 1, svg.lastIndexOf('<'));
  const rim = inside.replace(/<(path|circle|ellipse|rect) (.*?)\/>/g, (_, shape: string, attributes: string) => {
    const ownWidth = Number(/ ?stroke-width="(.*?)"/.exec(attributes)?.[1] ?? 0);
    const fill = attributes.includes('fill="none"') ? 'none' : 'white';
    const place = attributes.replace(/(fill|stroke[a-z-]*)=".*?" ?/g, '');
    return `<${shape} ${place} fill="${fill}" stroke="white" stroke-width="${ownWidth + 10}" stroke-linecap="round"/>`;
  });
  return svg.replace('>', `>${rim}`);
}

import { readdir, readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import sharp from 'sharp';
import { root } from './run';

// Makes the pictures that ship with the app from the SVG drawings beside them: all, or those whose path holds one of the
// given words, as in `npm run pictures avatars/fox`.

interface Kind {
  folder: string;
  /** Pixels for each unit of the drawing, so that the largest use on a phone stays sharp. */
  scale: number;
  format: 'webp' | 'png';
  hasRim?: boolean;
}

const kinds: Kind[] = [
  { folder: '.', scale: 3, format: 'png' },
  // The phones' build tools take no WebP.
  { folder: 'app', scale: 8, format: 'png' },
  { folder: 'avatars', scale: 3, format: 'webp', hasRim: true },
  { folder: 'logos', scale: 5, format: 'webp' },
  { folder: 'coins', scale: 5, format: 'webp' },
  { folder: 'banners', scale: 3, format: 'webp' },
  { folder: 'cards', scale: 3, format: 'webp' },
  { folder: 'devices', scale: 2.5, format: 'webp', hasRim: true },
];
const words = process.argv.slice(2);

for (const kind of kinds) {
  const files = await readdir(join(root, 'assets', kind.folder));
  for (const file of files.filter((file) => file.endsWith('.svg')).sort()) {
    const source = join('assets', kind.folder, file);
    if (words.length > 0 && !words.some((word) => source.includes(word))) continue;
    const picture = await draw(await readFile(join(root, source), 'utf8'), kind);
    const target = source.replace(/svg$/, kind.format);
    await writeFile(join(root, target), picture);
    console.log(target, picture.length);
  }
}

function draw(svg: string, { scale, format, hasRim }: Kind): Promise<Buffer> {
  // A unit is a pixel at 72 dots an inch. Drawn at its final size: enlarging pixels would blur them.
  const picture = sharp(Buffer.from(hasRim ? withRim(svg) : svg), { density: 72 * scale });
  return (
    format === 'png' ? picture.png({ palette: true, effort: 10 }) : picture.webp({ lossless: true, effort: 6 })
  ).toBuffer();
}

/** Lays each shape once more under the drawing, white and 5 units larger. */
function withRim(svg: string): string {
  const inside = svg.slice(svg.indexOf('>') + 1, svg.lastIndexOf('<'));
  const rim = inside.replace(/<(path|circle|ellipse|rect) (.*?)\/>/g, (_, shape: string, attributes: string) => {
    const ownWidth = Number(/stroke-width="(.*?)"/.exec(attributes)?.[1] ?? 0);
    const fill = attributes.includes('fill="none"') ? 'none' : 'white';
    const place = attributes.replace(/(fill|stroke[a-z-]*)=".*?" ?/g, '');
    return `<${shape} ${place} fill="${fill}" stroke="white" stroke-width="${ownWidth + 10}" stroke-linecap="round"/>`;
  });
  return svg.replace('>', `>${rim}`);
}

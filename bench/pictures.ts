/*
 * Builds the web version and prints the size of its drawings in two tables. Pictures are measured
 * as files in the build, while icons and scenes, which are data in modules, are measured as JSON,
 * plain and gzipped.
 */
import { readdir, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { scenes } from '@/ui/drawings/scenes';
import { iconPaths } from '@/ui/icons/paths';
import { buildWeb } from '../scripts/bundle';

/** What the drawings add to the published web build. Pictures load when they are first shown. */
const folder = join(await buildWeb(), 'assets/assets');
/**
 * Takes any number of cells: the first is aligned left in 12 characters, the others right in 10.
 */
const row = (...cells: (string | number)[]) =>
  console.log(cells.map((cell, i) => (i ? `${cell}`.padStart(10) : `${cell}`.padEnd(12))).join(''));

row('pictures', 'number', 'bytes', 'each');
for (const kind of ['avatars', 'logos', 'coins']) {
  const files = await readdir(join(folder, kind));
  const sizes = await Promise.all(files.map(async (file) => (await stat(join(folder, kind, file))).size));
  const bytes = sizes.reduce((sum, size) => sum + size, 0);
  row(kind, files.length, bytes, Math.round(bytes / files.length));
}

row('\nlines', ' number', 'bytes', 'gzipped');
for (const [name, drawings] of Object.entries({ icons: iconPaths, scenes })) {
  const text = JSON.stringify(drawings);
  row(name, Object.keys(drawings).length, text.length, gzipSync(text).length);
}

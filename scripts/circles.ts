import { globSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { circlesAmong, importsBetweenFeatures } from './betweenFeatures';
import { root } from './run';

// No two features import each other, not even by way of a third. What both need stands on a floor below them.

const paths = globSync('src/screens/**/*.{ts,tsx}', { cwd: root }).filter((path) => !/\.test\.tsx?$/.test(path));
const imports = importsBetweenFeatures(new Map(paths.map((path) => [path, readFileSync(join(root, path), 'utf8')])));
const circles = circlesAmong(imports);
for (const { closedBy, wayBack } of circles) {
  for (const { from, to } of closedBy) console.log(`${from} imports ${to}`);
  console.log(`  This closes a circle: ${wayBack.at(-1)} > ${wayBack.join(' > ')}\n`);
}
console.log(`${imports.length} imports between features`);
process.exitCode = circles.length > 0 ? 1 : 0;

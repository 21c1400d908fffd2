import { readdir } from 'node:fs/promises';

const files = await readdir(import.meta.dirname);
const names = files.map((file) => file.replace(/\.ts$/, '')).filter((name) => name !== 'run');

const [wanted = ''] = process.argv.slice(2);
if (names.includes(wanted)) await import(`./${wanted}.ts`);
else {
  console.log(`npm run bench NAME, with one of: ${names.join(', ')}`);
  process.exitCode = 1;
}

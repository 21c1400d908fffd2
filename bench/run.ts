import { readdir } from 'node:fs/promises';

const files = await readdir(import.meta.dirname);
const names = files.flatMap((file) => /^(?!run)(.*)\.ts$/.exec(file)?.[1] ?? []);

const [wanted = ''] = process.argv.slice(2);
if (names.includes(wanted)) await import(`./${wanted}.ts`);
else {
  console.log(`npm run bench NAME, with one of: ${names.join(', ')}`);
  process.exitCode = 1;
}

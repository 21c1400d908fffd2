import { readdir } from 'node:fs/promises';
import { registerHooks } from 'node:module';

// Tables of the app name their pictures, which only a bundler can import.
registerHooks({
  load: (url, context, next) =>
    /\.(png|webp)$/.test(url)
      ? { format: 'module', source: 'export default 1', shortCircuit: true }
      : next(url, context),
});

const files = await readdir(import.meta.dirname);
const names = files.flatMap((file) => /^(?!run)(.*)\.ts$/.exec(file)?.[1] ?? []);

const [wanted = ''] = process.argv.slice(2);
if (names.includes(wanted)) await import(`./${wanted}.ts`);
else {
  console.log(`npm run bench NAME, with one of: ${names.join(', ')}`);
  process.exitCode = 1;
}

import { glob, readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { join } from 'node:path';
import { root } from '../scripts/run';

// Components that the React compiler leaves out. It says nothing while bundling, and they are then drawn anew with all
// that they hold whenever something near them changes.

interface CompilerEvent {
  kind: string;
  fnLoc: { start: { line: number } } | null;
  detail?: { reason?: string; options?: { reason: string } };
}

const load = createRequire(import.meta.url);
const babel = load('@babel/core');
const compiler = load('babel-plugin-react-compiler');

for await (const file of glob('src/**/*.{ts,tsx}', { cwd: root, exclude: (path) => /\.test\./.test(path) })) {
  const reasons = new Set<string>();
  const logEvent = (_file: string, { kind, fnLoc, detail }: CompilerEvent) => {
    if (kind !== 'CompileError') return;
    reasons.add(`${file}:${fnLoc?.start.line}`.padEnd(64) + (detail?.options?.reason ?? detail?.reason));
  };
  babel.transformSync(await readFile(join(root, file), 'utf8'), {
    filename: join(root, file),
    babelrc: false,
    configFile: false,
    parserOpts: { plugins: ['typescript', 'jsx'] },
    plugins: [[compiler, { logger: { logEvent } }]],
  });
  for (const reason of reasons) console.log(reason);
}

import { globSync, readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { join } from 'node:path';
import { root } from './run';

// Components and hooks that the React compiler leaves out. It says nothing while bundling, and they are then drawn anew
// with all that they hold whenever something near them changes.

interface CompilerEvent {
  kind: string;
  fnLoc: { start: { line: number } } | null;
  detail?: { reason?: string; options?: { reason: string } };
}

const load = createRequire(import.meta.url);
const babel = load('@babel/core');
const compiler = load('babel-plugin-react-compiler');

/** The compiler knows a component by its own name, or by the `memo` around it. */
const nameless = /^(?:export )?const [A-Z]\w* = (?!memo)\w+\((?:function\b|\([^)]*\) => \{)/m;

let compiled = 0;
const leftOut = new Set<string>();
const wanted = process.argv.slice(2);
const files = wanted.length > 0 ? wanted : globSync('src/**/*.{ts,tsx}', { cwd: root });
for (const file of files.filter((path) => !/\.test\./.test(path))) {
  const text = readFileSync(join(root, file), 'utf8');
  if (file.endsWith('.ts') && !/\buse[A-Z]/.test(text)) continue;
  if (nameless.test(text)) leftOut.add(`${file}  Declare the component by itself, and hand over its name`);
  const logEvent = (_file: string, { kind, fnLoc, detail }: CompilerEvent) => {
    if (kind === 'CompileSuccess') compiled++;
    else leftOut.add(`${file}:${fnLoc?.start.line}  ${detail?.options?.reason ?? detail?.reason ?? kind}`);
  };
  babel.transformSync(text, {
    filename: join(root, file),
    babelrc: false,
    configFile: false,
    code: false,
    parserOpts: { plugins: ['typescript', 'jsx'] },
    plugins: [[compiler, { logger: { logEvent } }]],
  });
}
for (const place of leftOut) console.log(place);
console.log(`${compiled} components and hooks compiled, ${leftOut.size} left out`);
process.exitCode = leftOut.size > 0 ? 1 : 0;

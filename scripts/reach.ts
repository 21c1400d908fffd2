import { importsOf } from './imports';

/** As the unit tests resolve a name. */
const endings = ['', '.web.tsx', '.web.ts', '.tsx', '.ts'];

/** What is imported for its types alone doesn't run. */
const typeImport = /^(?:import|export) type (?:\{[^}]*\}|[\w*\s]+) from .*$/gm;

/** Each unit test with all files that it loads. `files` has the text of each by its path. */
export function reachOfTests(files: ReadonlyMap<string, string>): Map<string, ReadonlySet<string>> {
  const next = new Map<string, string[]>();
  for (const [path, text] of files) {
    const names = importsOf(path, text.replace(typeImport, ''));
    next.set(
      path,
      names.flatMap((name) => endings.map((ending) => name + ending).find((other) => files.has(other)) ?? []),
    );
  }
  const tests = [...files.keys()].filter((path) => /\.test\.tsx?$/.test(path));
  return new Map(
    tests.map((test) => {
      const reached = new Set([test]);
      // A set goes on with what is added while it is read.
      for (const file of reached) for (const other of next.get(file) ?? []) reached.add(other);
      return [test, reached];
    }),
  );
}

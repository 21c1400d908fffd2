import { importsOf } from './imports';

/** As the unit tests resolve a name. */
const endings = ['', '.web.tsx', '.web.ts', '.tsx', '.ts'];

/** What is imported for its types alone doesn't run. */
const typeImport = /^(?:import|export) type (?:\{[^}]*\}|[\w*\s]+) from .*$/gm;

const isTest = (path: string) => /\.test\.tsx?$/.test(path);

/** The tests of the app's files that ask a stand-in for an outside party: they name a path at which it answers. */
export function testsOfClients(standIn: string, files: ReadonlyMap<string, string>): string[] {
  const routes = [...files.get(standIn)!.matchAll(/'(?:GET|POST|PUT|DELETE) (\/[^':*]+?)\/?[':*]/g)].map(
    ([, path]) => path,
  );
  if (routes.length === 0) return [];
  const asks = new RegExp(`['"\`}](${routes.join('|')})['"\`/?$]`);
  const clients = [...files].filter(([path, text]) => path.startsWith('src/') && !isTest(path) && asks.test(text));
  const stems = new Set(clients.map(([path]) => path.replace(/\.tsx?$/, '')));
  return [...files].flatMap(([path, text]) =>
    isTest(path) && importsOf(path, text).some((name) => stems.has(name)) ? path : [],
  );
}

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
  const tests = [...files.keys()].filter(isTest);
  return new Map(
    tests.map((test) => {
      const reached = new Set([test]);
      // A set goes on with what is added while it is read.
      for (const file of reached) for (const other of next.get(file) ?? []) reached.add(other);
      return [test, reached];
    }),
  );
}

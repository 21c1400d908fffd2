import { posix } from 'node:path';

const named = /(?:\bfrom|\bimport|\b(?:import|require)\()\s*'((?:@\/|\.\.?\/)[^']+)'/g;

/** The files of the project that one names, as paths from its root. Most come without their ending. */
export const importsOf = (path: string, text: string): string[] =>
  Array.from(text.matchAll(named), ([, name = '']) =>
    name.startsWith('@/') ? `src/${name.slice(2)}` : posix.join(posix.dirname(path), name),
  );

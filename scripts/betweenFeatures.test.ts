/*
 * Feeds a few made-up files through both functions, and shows that the circle is gone once the
 * import said to close it is taken out.
 */
import { expect, test } from 'vitest';
import { circlesAmong, importsBetweenFeatures } from './betweenFeatures';

test('names the import that closes a circle, by way of a third feature too', () => {
  const files = new Map([
    [
      'src/screens/swap/SwapFragment.tsx',
      "import { a } from '../home/a';\nimport {\n  b,\n} from '@/screens/home/data/b';",
    ],
    [
      'src/screens/home/a.ts',
      "import type { B } from './data/b';\nimport { open } from '@/core/open';\nimport '../card/c';",
    ],
    ['src/screens/card/c.ts', "const later = () => import('../swap/SwapFragment');"],
    ['src/screens/chat/d.ts', "import { a } from '../home/a';"],
  ]);
  const imports = importsBetweenFeatures(files);
  // Two from swap to home, and one each from home to card, card to swap and chat to home. Those of
  // home's own `./data/b` and of `@/core/open` don't count.
  expect(imports).toHaveLength(5);
  const closing = { from: 'src/screens/card/c.ts', to: 'src/screens/swap/SwapFragment' };
  expect(circlesAmong(imports)).toEqual([{ closedBy: [closing], wayBack: ['swap', 'home', 'card'] }]);
  expect(circlesAmong(imports.filter(({ from }) => from !== closing.from))).toEqual([]);
});

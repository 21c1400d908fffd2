/*
 * Checks how files are matched to the tests that cover them. The first two tests give small
 * made-up projects, as maps from path to text, to the functions that follow imports and routes.
 * The last two hold the table of browser tests against fixed examples and against the folders on
 * disk, so a new folder without an entry fails here.
 */
import { existsSync, readdirSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { browserTests, commandFor } from './browserTests';
import { reachOfTests, testsOfClients } from './reach';
import { root } from './run';

test('a unit test reaches what it loads, by way of other files too, and nothing for its types alone', () => {
  const files = new Map([
    ['src/a.test.ts', "import { a } from './a';\nimport type { D } from './d';"],
    ['src/a.ts', "export type { D } from './d';\nimport {\n  b,\n} from '@/b';"],
    ['src/b.web.ts', "import './a';\nconst later = () => import('./c');"],
    ['src/b.ts', ''],
    ['src/c.tsx', ''],
    ['src/d.ts', ''],
  ]);
  // `@/b` lands on `src/b.web.ts`, since web endings are tried before plain ones, so `src/b.ts`
  // stays out. `src/d.ts` is named by type imports alone. The circle between `a.ts` and `b.web.ts`
  // must not hang the walk.
  const reached = new Set(['src/a.test.ts', 'src/a.ts', 'src/b.web.ts', 'src/c.tsx']);
  expect(reachOfTests(files)).toEqual(new Map([['src/a.test.ts', reached]]));
});

test("a stand-in's clients are known by its paths", () => {
  const files = new Map([
    ['localnet/services/a.ts', "routes: { 'GET /a/list/:owner': list, 'POST /add': add }"],
    ['src/readA.ts', "get('/a/list/' + owner)"],
    ['src/b.ts', "get('/a/listed')"],
    ['src/a.test.ts', "import { readA } from './readA';"],
    ['src/b.test.ts', "import { b } from './b';"],
  ]);
  // The routes shorten to `/a/list` and `/add`. `/a/listed` goes on with a letter where a quote,
  // slash or the like must follow, so `b.ts` is no client.
  expect(testsOfClients('localnet/services/a.ts', files)).toEqual(['src/a.test.ts']);
});

test('a changed file leads to the browser tests of its folder', () => {
  // With a `.web.ts` twin in the set, plain `vault.ts` is expected to lead to the phone tests.
  const files = new Set(['src/platform/vault.ts', 'src/platform/vault.web.ts']);
  const commands = {
    'src/screens/transfer/confirm/data/confirmation.ts': 'npm run e2e confirm consent send',
    'src/screens/transfer/solana/data/a.ts': 'npm run e2e solanaSend solanaRequests',
    'src/platform/vault.ts': 'npm run test:phones',
    'src/platform/vault.web.ts': 'npm run e2e shell vault',
    'e2e/send.spec.ts': 'npm run e2e send',
    'scripts/start.ts': undefined,
  };
  for (const [path, command] of Object.entries(commands)) expect(commandFor(path, files), path).toBe(command);
});

test('every folder of the app has browser tests, and each of them exists', () => {
  const names = Object.values(browserTests).flatMap((names) => names.split(' '));
  expect(names.filter((name) => !existsSync(join(root, `e2e/${name}.spec.ts`)))).toEqual([]);
  expect(Object.keys(browserTests).filter((folder) => !existsSync(join(root, folder)))).toEqual([]);

  // `screens` is left out of the first level because its own folders are listed by the second.
  const folders = ['src', 'src/screens'].flatMap((folder) =>
    readdirSync(join(root, folder), { withFileTypes: true })
      .filter((entry) => entry.isDirectory() && !['screens', 'testing'].includes(entry.name))
      .map(({ name }) => `${folder}/${name}/`),
  );
  expect(folders.filter((folder) => !commandFor(`${folder}a.ts`, new Set()))).toEqual([]);
});

/*
 * Makes the web, phone and test page bundles under `dist`, and makes one again only when its
 * inputs have changed. Each builder hands `once` a folder name, its inputs and a way to fill a
 * folder; `once` compares their fingerprint with the one stored beside the last result. A new
 * bundle is filled in a folder of its own and takes the old one's place when it is complete.
 */
import { createHash } from 'node:crypto';
import { existsSync } from 'node:fs';
import { mkdir, readdir, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { releaseVariables } from '../phones/builds/release';
import { root, run } from './run';

// Whatever ends up in a bundle or decides how it is made.
const sources = [
  'src',
  'localnet/appSettings.ts',
  'localnet/hosts.ts',
  'assets',
  'public',
  'app.config.ts',
  'metro.config.js',
  'package-lock.json',
  'tsconfig.json',
];

/**
 * Names go into the hash along with contents, so a renamed file counts as a change. Unit tests
 * inside the folders don't count.
 */
async function fingerprint(paths: string[]): Promise<string> {
  const hash = createHash('sha256');
  const visit = async (path: string): Promise<void> => {
    // Reading a file as a folder fails, and that is how files are told from folders here.
    const entries = await readdir(join(root, path), { withFileTypes: true }).catch(() => null);
    if (!entries) {
      hash.update(`${path}\0`).update(await readFile(join(root, path)));
      return;
    }
    // The order in which a folder is read isn't promised, and another order would give another
    // hash.
    for (const entry of entries.sort((a, b) => (a.name < b.name ? -1 : 1))) {
      if (!/\.test\.tsx?$/.test(entry.name)) await visit(`${path}/${entry.name}`);
    }
  };
  for (const path of paths) if (existsSync(join(root, path))) await visit(path);
  // Expo writes these variables into the bundle. Those that `buildPhones` passes to the command
  // alone aren't seen here, which is why their source file is among its inputs.
  for (const [name, value] of Object.entries(process.env).sort()) {
    if (name.startsWith('EXPO_PUBLIC_')) hash.update(`${name}=${value}\0`);
  }
  return hash.digest('hex').slice(0, 16);
}

/** Fills `dist/<name>` unless the same sources filled it before. */
async function once(name: string, inputs: string[], fill: (folder: string) => Promise<void>): Promise<string> {
  const folder = join(root, 'dist', name);
  const mark = join(folder, '.sources');
  const wanted = await fingerprint(inputs);
  if ((await readFile(mark, 'utf8').catch(() => '')) === wanted) return folder;

  // The process id keeps two builds at once out of each other's half-filled folder.
  const fresh = `${folder}.${process.pid}`;
  await rm(fresh, { recursive: true, force: true });
  await mkdir(fresh, { recursive: true });
  try {
    await fill(fresh);
    // Written after the filling, so a build that failed is never taken for a finished one.
    await writeFile(join(fresh, '.sources'), wanted);
    // A folder can't be renamed onto one that has files in it.
    await rm(folder, { recursive: true, force: true });
    await rename(fresh, folder);
  } finally {
    // Finds nothing after a success, as the folder has been renamed by then; after a failure it
    // clears the remains.
    await rm(fresh, { recursive: true, force: true });
  }
  return folder;
}

/** The production web build, as it would be published. */
export const buildWeb = () =>
  once('web', sources, (folder) =>
    run('expo', ['export', '--platform', 'web', '--output-dir', folder], { quiet: true }),
  );

/** The bundles for Android and iOS as a build for real servers has them, before they become bytecode. */
export const buildPhones = () =>
  once('phones-release', [...sources, 'phones/builds/release.ts'], (folder) =>
    run('expo', ['export', '--platform', 'android', '--platform', 'ios', '--no-bytecode', '--output-dir', folder], {
      quiet: true,
      env: releaseVariables,
    }),
  );

export async function pageNames(): Promise<string[]> {
  const files = await readdir(join(root, 'e2e/pages')).catch(() => []);
  return files
    .filter((file) => file.endsWith('.tsx'))
    .map((file) => file.slice(0, -4))
    .sort();
}

/** One bundle that holds the named test pages and starts the one that the document names. */
export function buildPages(names: string[], isDevelopment = false): Promise<string> {
  const label = (names.length === 1 ? `page-${names[0]}` : 'pages') + (isDevelopment ? '-development' : '');
  return once(label, [...sources, 'e2e/pages', 'e2e/support/routeParameters.ts'], async (folder) => {
    // Each `require` stands in a function, so only the chosen page's code runs. Its path counts on
    // the entry lying two folders below the root.
    const starts = names.map((name) => `  ${JSON.stringify(name)}: () => require('../../e2e/pages/${name}.tsx'),`);
    const entry = join(folder, 'entry.js');
    await writeFile(entry, `({\n${starts.join('\n')}\n})[document.documentElement.dataset.page]();\n`);
    await run(
      'expo',
      [
        ...['export:embed', '--platform', 'web', '--dev', `${isDevelopment}`, '--minify', 'false'],
        ...['--entry-file', entry],
        ...['--bundle-output', join(folder, 'pages.js'), '--assets-dest', folder],
      ],
      { quiet: true },
    );
  });
}

/*
 * Finds a Chromium for the browser tests and scripts, or ends the process with a hint. An explicit
 * path comes first, then the PATH, then the usual places on macOS; root on a Debian system gets
 * the package installed if all of these fail.
 */
import { execFileSync } from 'node:child_process';
import { accessSync, constants, existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

const names = ['chromium', 'chromium-browser', 'google-chrome-stable', 'google-chrome'];
const macApps = ['Chromium', 'Google Chrome'].map((name) => `/Applications/${name}.app/Contents/MacOS/${name}`);

function isExecutable(file: string): boolean {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}

/** CHROMIUM_PATH, else the first that the PATH has. */
function findChromium(): string | undefined {
  // Returned unchecked, so a wrong path is neither replaced by another browser nor answered with
  // an installation: `needChromium` reports it.
  if (process.env.CHROMIUM_PATH) return process.env.CHROMIUM_PATH;
  const folders: string[] = (process.env.PATH ?? '').split(delimiter);
  // Goes name by name through all folders, so a `chromium` in the last folder comes before a
  // `google-chrome` in the first.
  return [...names.flatMap((name) => folders.map((folder) => join(folder, name))), ...macApps].find(isExecutable);
}

function installOnDebian(): void {
  console.log('Installing Chromium…');
  for (const args of [
    ['update'],
    ['install', '--yes', '--no-install-recommends', 'chromium', 'fonts-liberation', 'fonts-noto-color-emoji'],
  ]) {
    execFileSync('apt-get', ['-qq', ...args], {
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
      stdio: ['ignore', 'ignore', 'inherit'],
    });
  }
}

/** The browser that the tests drive. Without one, Debian's package is installed where this process may do so. */
export function needChromium(): string {
  // Windows has no `getuid`, and the comparison is then false.
  const canInstall = existsSync('/usr/bin/apt-get') && process.getuid?.() === 0;
  if (!findChromium() && canInstall) installOnDebian();
  const found = findChromium();
  if (found && isExecutable(found)) return found;

  console.error(
    found
      ? `CHROMIUM_PATH names no program: ${found}`
      : 'The browser tests need Chromium: install it (Debian: apt install chromium) or name it in CHROMIUM_PATH.',
  );
  process.exit(1);
}

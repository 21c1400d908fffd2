import { spawn } from 'node:child_process';
import { delimiter, join } from 'node:path';

export const root = join(import.meta.dirname, '..');

const bin = join(root, 'node_modules/.bin');

/** The installed commands come first, Node among them, however this process was started. */
export const environment = (extra: Record<string, string> = {}): NodeJS.ProcessEnv => ({
  ...process.env,
  PATH: `${bin}${delimiter}${process.env.PATH}`,
  EXPO_NO_TELEMETRY: '1',
  EXPO_OFFLINE: '1',
  EXPO_NO_TYPESCRIPT_SETUP: '1',
  ...extra,
});

interface RunOptions {
  /** Shows the command's output only when it fails. */
  quiet?: boolean;
  env?: Record<string, string>;
  cwd?: string;
}

/** Runs a command to its end. */
export function run(command: string, args: string[], options: RunOptions = {}) {
  return new Promise<void>((done, failed) => {
    const child = spawn(command, args, {
      cwd: options.cwd ?? root,
      env: environment({ ...(options.quiet && { CI: '1' }), ...options.env }),
      stdio: options.quiet ? ['ignore', 'pipe', 'pipe'] : 'inherit',
    });
    let output = '';
    child.stdout?.on('data', (chunk) => (output += chunk));
    child.stderr?.on('data', (chunk) => (output += chunk));
    child.once('error', failed);
    child.once('close', (code) => {
      if (code === 0) done();
      else failed(new Error(`${command} ${args[0]} failed\n${output}`));
    });
  });
}

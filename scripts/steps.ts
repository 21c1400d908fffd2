/*
 * Defines the project's checks as data, and runs them as child processes. `passSteps` takes groups
 * in order and starts the steps of one group together; `runStep` spawns each, reads its report or
 * else its exit code, and gives a tally that is added to the sums. A failed check is a number in
 * that tally and not an exception, so later groups still run. Steps that run together share
 * `dist`, so each needs a report file of its own.
 */
import { spawn } from 'node:child_process';
import { mkdir, readFile, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { releaseVariables } from '../phones/builds/release';
import './endWithParent';
import { environment, root } from './run';

interface Tally {
  passed: number;
  failed: number;
}

export interface Step {
  name: string;
  command: string;
  args: string[];
  /**
   * Laid over the shared environment, so a value here wins.
   */
  env?: Record<string, string>;
  /** The runner's report under `dist`, and how to read it. A step without one counts as one check. */
  report?: { file: string; read: (json: unknown) => Tally };
  /** Shows output as it comes, for what takes long. */
  live?: boolean;
}

/** Of Vitest and of Jest. */
interface TestReport {
  numPassedTests: number;
  numFailedTests: number;
}

interface PlaywrightReport {
  stats: { expected: number; unexpected: number; flaky: number };
}

/**
 * The minimal reporter writes what is shown on failure, the JSON one the counts. The name must
 * equal the step's `report.file`, or no report is found.
 */
const vitestReporters = (file: string) => ['--reporter=minimal', '--reporter=json', `--outputFile.json=dist/${file}`];

function readTests(json: unknown): Tally {
  const { numPassedTests, numFailedTests } = json as TestReport;
  return { passed: numPassedTests, failed: numFailedTests };
}

export const lint: Step = { name: 'Lint', command: 'biome', args: ['check', '--error-on-warnings'] };

export const types: Step = { name: 'Types', command: 'tsc', args: ['--noEmit'] };

export const circles: Step = {
  name: 'Circles between features',
  command: 'node',
  args: ['--import', 'tsx', 'scripts/circles.ts'],
};

/** Fails where the React compiler leaves a component out. */
export const compiled: Step = {
  name: 'React compiler',
  command: 'node',
  args: ['--import', 'tsx', 'scripts/compiled.ts'],
};

export const unit: Step = {
  name: 'Unit tests',
  command: 'vitest',
  args: ['run', ...vitestReporters('unit.json')],
  report: { file: 'unit.json', read: readTests },
};

export const browser: Step = {
  name: 'Browser tests',
  command: 'playwright',
  args: ['test'],
  live: true,
  report: {
    file: 'browser.json',
    read: (json) => {
      const { expected, unexpected, flaky } = (json as PlaywrightReport).stats;
      // A flaky test failed first and passed when tried again, so it counts as passed: 10
      // expected, 1 flaky and 2 unexpected give 11 passed, 2 failed.
      return { passed: expected + flaky, failed: unexpected };
    },
  },
};

export const phoneBuilds: Step = {
  name: 'Phone bundles and prebuild',
  command: 'vitest',
  args: ['run', '--config=phones/builds/vitest.config.ts', ...vitestReporters('phone-builds.json')],
  report: { file: 'phone-builds.json', read: readTests },
};

export const phoneCode: Step = {
  name: 'Phone code on Android and iOS',
  command: 'node',
  args: ['--import', 'tsx', 'phones/jest/run.ts', '--json', '--outputFile=dist/phone-code.json'],
  report: { file: 'phone-code.json', read: readTests },
};

export const bytecode: Step = {
  name: 'Bytecode for Android',
  command: 'expo',
  args: ['export', '--platform', 'android', '--output-dir', 'dist/bytecode'],
  env: releaseVariables,
};

async function runStep({ name, command, args, env, report, live }: Step): Promise<Tally> {
  const file = report && join(root, 'dist', report.file);
  await mkdir(join(root, 'dist'), { recursive: true });
  // Otherwise a runner that stops early would be judged by the report of an earlier run.
  if (file) await rm(file, { force: true });

  const start = performance.now();
  // Piped output hides the terminal from the runner, so colour is asked for or turned off by what
  // this process writes to. A live step sees the terminal itself.
  const child = spawn(command, args, {
    cwd: root,
    env: environment({ ...env, ...(live ? {} : process.stdout.isTTY ? { FORCE_COLOR: '1' } : { NO_COLOR: '1' }) }),
    stdio: live ? 'inherit' : ['ignore', 'pipe', 'pipe'],
  });
  // A step still running when this process exits is ended with it.
  process.once('exit', () => child.kill());
  let output = '';
  child.stdout?.on('data', (chunk) => {
    output += chunk;
  });
  child.stderr?.on('data', (chunk) => {
    output += chunk;
  });
  // `close` comes after both streams have ended, so `output` is complete. The code is null after a
  // signal, which counts as failure below. A command that can't be started rejects.
  const code = await new Promise<number | null>((done, failed) => child.once('error', failed).once('close', done));

  const json = file && (await readFile(file, 'utf8').catch(() => null));
  // Without a report, exit code 0 gives 1 passed, and any other gives 0 and 0, which the next step
  // turns into 1 failed. A report with 40 passed and none failed, but exit code 1, ends as 40
  // passed, 1 failed.
  const tally = report && json ? report.read(JSON.parse(json)) : { passed: code === 0 ? 1 : 0, failed: 0 };
  // A runner that stops before its first test, or beside them, has failed too.
  if (code !== 0 && tally.failed === 0) tally.failed = 1;

  const seconds = ((performance.now() - start) / 1000).toFixed(1);
  // Empty for a live step, whose output has been shown already.
  if (tally.failed > 0) console.log(output);
  console.log(`${tally.failed > 0 ? '✗' : '✓'} ${name}  ${report ? `${tally.passed} passed  ` : ''}${seconds} s`);
  return tally;
}

/** Runs groups one after another, the steps of a group together, and prints the sums of all. Gives whether all went well. */
export async function passSteps(...groups: Step[][]): Promise<boolean> {
  const sum = { passed: 0, failed: 0 };
  for (const group of groups) {
    // The whole group must end before its tallies are added and the next group starts.
    for (const { passed, failed } of await Promise.all(group.map(runStep))) {
      sum.passed += passed;
      sum.failed += failed;
    }
  }
  console.log(`\n${sum.passed} passed, ${sum.failed} failed`);
  return sum.failed === 0;
}

/** The same, and ends with it. */
export async function runSteps(...groups: Step[][]): Promise<never> {
  process.exit((await passSteps(...groups)) ? 0 : 1);
}

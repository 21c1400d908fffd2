import { execFileSync } from 'node:child_process';
import { globSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { commandFor } from './browserTests';
import { reachOfTests, testsOfClients } from './reach';
import { root } from './run';
import { circles, compiled, lint, passSteps, type Step, types, unit } from './steps';

// Checks what has changed since the last commit as far as that takes seconds, and names the tests for the rest.

const git = (...args: string[]) =>
  execFileSync('git', args, { cwd: root, encoding: 'utf8' }).split('\n').filter(Boolean);
const changed = [...git('diff', '--name-only', 'HEAD'), ...git('ls-files', '--others', '--exclude-standard')];

const paths = globSync('{src,localnet,e2e,phones,scripts}/**/*.{ts,tsx}', { cwd: root });
const files = new Map(paths.map((path) => [path, readFileSync(join(root, path), 'utf8')]));
const sources = changed.filter((path) => files.has(path));

// Half of the app imports the texts, and hardly a test can notice one: theirs do.
const isText = (path: string) => path.startsWith('src/i18n/');
const code = sources.filter((path) => !isText(path));
const reach = [...reachOfTests(files)].filter(([test]) => !test.startsWith('phones/'));

// A local network loads all services, and hardly a test that starts one can notice a change of one: the network's own do, and
// those of the service's clients.
const services = code.filter((path) => path.startsWith('localnet/services/'));
const ofClients = new Set(services.flatMap((path) => testsOfClients(path, files)));
const others = code.filter((path) => !services.includes(path));

const affected = reach.filter(
  ([test, reached]) => code.some((path) => reached.has(path)) || (isText(test) && sources.some(isText)),
);
const tests = affected.filter(
  ([test, reached]) =>
    test.startsWith('localnet/') || ofClients.has(test) || isText(test) || others.some((path) => reached.has(path)),
);

/** Whatever decides how all of them run. */
const isForAll = changed.some((path) => /^(package(-lock)?\.json|tsconfig\.json|vitest\.\w+\.ts)$/.test(path));

const steps: Step[] = [lint, types, circles];
const components = sources.filter((path) => path.startsWith('src/'));
if (components.length > 0) steps.push({ ...compiled, args: [...compiled.args, ...components] });
if (isForAll) steps.push(unit);
else if (tests.length > 0) {
  steps.push({ ...unit, name: 'Unit tests of the change', args: [...unit.args, ...tests.map(([test]) => test)] });
}
const isGood = await passSteps(steps);

const unreached = code.filter((path) => !reach.some(([, reached]) => reached.has(path)));
for (const [command, paths] of Map.groupBy(unreached, (path) => commandFor(path, new Set(files.keys())))) {
  const names = paths.map((path) => path.split('/').at(-1)).join(', ');
  console.log(`No unit test reaches ${names}.${command ? ` \`${command}\` does.` : ''}`);
}
const left = affected.filter((test) => !tests.includes(test)).map(([test]) => test.split('/').at(-1)?.split('.')[0]);
if (left.length > 0 && !isForAll)
  console.log(`Not run, though they load a changed service: \`npx vitest run ${left.join(' ')}\``);
if (changed.length === 0) console.log('Nothing has changed since the last commit, so no unit test ran.');
process.exit(isGood ? 0 : 1);

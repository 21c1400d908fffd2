/*
 * Calls `needChromium` first, then hands `runSteps` its groups in a fixed order; without
 * `--bytecode` the last group is empty.
 */
import { needChromium } from './chromium';
import { browser, bytecode, circles, compiled, lint, phoneBuilds, phoneCode, runSteps, types, unit } from './steps';

needChromium();
const withBytecode = process.argv.includes('--bytecode');
await runSteps(
  [lint, types, circles, compiled, unit],
  [phoneBuilds],
  [phoneCode],
  [browser],
  withBytecode ? [bytecode] : [],
);

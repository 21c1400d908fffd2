/*
 * Lets random steps loose on the app, then lists the routes reached and missed. A fault is printed
 * with the steps before it.
 */
import { randomInt } from 'node:crypto';
import { letMonkeyPlay } from '../e2e/support/monkey';
import { openStage } from './shared/stage';

/**
 * The bench's name comes before these, as in `monkey 500 42`. The printed seed allows the same run
 * again.
 */
const [count = 10_000, seed = randomInt(1_000_000)] = process.argv.slice(3).map(Number);
console.log(`${count} steps with the seed ${seed}`);

const stage = await openStage();
try {
  const page = await stage.newPage();
  await page.clock.install();
  const openPage = (name: string) => stage.open(page, name);
  const { steps, routes, fault, lastSteps } = await letMonkeyPlay({ localnet: stage.localnet, openPage, seed, count });
  const [reached, missed] = [true, false].map((isReached) =>
    [...routes].flatMap(([route, times]) => (times > 0 === isReached ? [route] : [])).sort(),
  );
  console.log(`${steps} steps reached ${reached!.length} routes: ${reached!.join(', ')}`);
  console.log(`They didn't reach ${missed!.length}: ${missed!.join(', ')}`);
  if (fault) {
    console.log(['', 'The last steps:', ...lastSteps, '', fault].join('\n'));
    // Set instead of exiting, so that the stage still closes.
    process.exitCode = 1;
  }
} finally {
  await stage.close();
}

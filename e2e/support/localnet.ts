import { hostRules, type Localnet, startLocalnet } from '../../localnet/start';
import { test as base } from './test';

export const expect = base.expect;

interface WorkerFixtures {
  /** This worker's own local network. The app reaches it under the ports that it is built for. */
  localnet: Localnet;
}

/** For tests that need the chain or the services: each begins with a fresh, seeded world. */
export const test = base.extend<{ freshWorld: undefined }, WorkerFixtures>({
  localnet: [
    // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the fixtures' names from the pattern
    async ({}, use) => {
      const localnet = await startLocalnet({ port: 0 });
      await use(localnet);
      await localnet.close();
    },
    { scope: 'worker' },
  ],

  launchOptions: [
    async ({ localnet, launchOptions }, use) => {
      await use({ ...launchOptions, args: [...(launchOptions.args ?? []), hostRules(localnet.urls)] });
    },
    { scope: 'worker' },
  ],

  freshWorld: [
    async ({ localnet }, use) => {
      await localnet.control.reset();
      await use(undefined);
    },
    { auto: true },
  ],
});

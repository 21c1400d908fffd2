import { APP_PORT, type Localnet, startLocalnet } from '../localnet/start';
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
      const rules = Object.values(localnet.urls).map(
        (url, index) => `MAP 127.0.0.1:${APP_PORT + index} ${new URL(url).host}`,
      );
      await use({
        ...launchOptions,
        args: [...(launchOptions.args ?? []), `--host-resolver-rules=${rules.join(', ')}`],
      });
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

import { readSettings } from '@/core/settings';
import { appOrigin, hosts } from '../../localnet/hosts';
import { startLocalnet } from '../../localnet/start';
import { run } from '../../scripts/run';

// Runs the tests of this folder against a local network of their own. Arguments go to Jest.
const { urls, close } = await startLocalnet({ port: 0 });
const urlOf = new Map(hosts.map((host) => [appOrigin(host), urls[host]]));
// In one pass: a new port may begin with the digits of an old one.
const settings = Object.entries(readSettings({})).map(([name, value]) => [
  `EXPO_PUBLIC_${name}`,
  value.replace(/http:\/\/[\d.]+:\d+/g, (origin) => urlOf.get(origin) ?? origin),
]);
// The variable leaves Node's fetch in place.
const env = { EXPO_PUBLIC_USE_RN_FETCH: '1', ...Object.fromEntries(settings) };
// The app never ends by itself: it keeps listening for blocks.
await run('jest', ['--config', 'phones/jest/jest.config.cjs', '--forceExit', ...process.argv.slice(2)], { env }).catch(
  () => {
    process.exitCode = 1;
  },
);
await close();

import { startLocalnet } from '../../localnet/start';
import { run } from '../../scripts/run';

// Runs the tests of this folder against a local network of their own. Arguments go to Jest.
const localnet = await startLocalnet({ port: 0 });
const { service, mainnet, testnet, cardApi, chat } = localnet.urls;
const env = {
  // Leaves Node's fetch in place.
  EXPO_PUBLIC_USE_RN_FETCH: '1',
  EXPO_PUBLIC_SERVICE_URL: service,
  EXPO_PUBLIC_KNOWN_JETTONS_URL: `${service}/known-jettons.json`,
  EXPO_PUBLIC_NUVELA_API_URL: cardApi,
  EXPO_PUBLIC_CHAT_URL: chat,
  EXPO_PUBLIC_TON_MAINNET_URL: mainnet,
  EXPO_PUBLIC_TON_TESTNET_URL: testnet,
};
// The app never ends by itself: it keeps listening for blocks.
await run('jest', ['--config', 'phones/jest/jest.config.cjs', '--forceExit', ...process.argv.slice(2)], { env }).catch(
  () => {
    process.exitCode = 1;
  },
);
await localnet.close();

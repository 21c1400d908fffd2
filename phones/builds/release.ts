import { readSettings, type Settings } from '@/core/settings';

const own: Partial<Settings> = {
  APPLICATION_ID: 'test.quillon.release',
  WEB_HOST: 'links.quillon.test',
  TESTNET_WEB_HOST: 'trial.quillon.test',
  OTHER_WALLET_HOST: 'other-wallet.test',
};

/** The settings of a build for real servers, with made-up ones. */
export const release = Object.fromEntries(
  Object.entries({ ...readSettings({}), ...own }).map(([name, value]) => [
    name,
    value.replace(/http:\/\/127\.0\.0\.1:(\d+)/g, 'https://server-$1.quillon.test'),
  ]),
) as Settings;

/**
 * The same settings as environment variables: WEB_HOST becomes EXPO_PUBLIC_WEB_HOST.
 */
export const releaseVariables = Object.fromEntries(
  Object.entries(release).map(([name, value]) => [`EXPO_PUBLIC_${name}`, value]),
);

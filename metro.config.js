import { getDefaultConfig } from 'expo/metro-config';

// These packages offer a browser build only under conditions that Metro does not set by itself.
const browserBuilds = new Set(['openpgp', 'lib0/webcrypto']);

const config = getDefaultConfig(import.meta.dirname);
config.resolver.assetExts.push('wasm');
config.resolver.resolveRequest = (context, name, platform) =>
  browserBuilds.has(name)
    ? context.resolveRequest(
        { ...context, unstable_conditionNames: ['browser', 'import'], unstable_conditionsByPlatform: {} },
        name,
        platform,
      )
    : context.resolveRequest(context, name, platform);

export default config;

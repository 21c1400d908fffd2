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

// A start runs only the modules that it uses. One that must run at start is imported bare: import './x'.
const { getTransformOptions } = config.transformer;
config.transformer.getTransformOptions = async (...args) => {
  const options = await getTransformOptions?.(...args);
  return { ...options, transform: { ...options?.transform, inlineRequires: true } };
};

export default config;
